import { type AuthError, isAuthRetryableFetchError, type Session } from '@supabase/supabase-js';
import { renewOrEndSession, supabase } from '../backend';
import { isOffline } from './retry-rules';

/** Whether the phone can speak for a user: not while it only waits for a signal to renew their session. */
export type SessionCheck = 'good' | 'offline' | 'signed-out';

interface Answer {
  data: { session: Session | null };
  error: AuthError | null;
}

export const checkSession = (userId: string | undefined) => outcome(userId, supabase.auth.getSession());

export const renewSession = (userId: string | undefined) => outcome(userId, renewOrEndSession());

async function outcome(userId: string | undefined, asked: Promise<Answer>): Promise<SessionCheck> {
  try {
    const { data, error } = await asked;
    if (error) throw error;
    const { session } = data;
    return session && session.user.id === (userId ?? session.user.id) ? 'good' : 'signed-out';
  } catch (error) {
    return isOffline(error) || isAuthRetryableFetchError(error) ? 'offline' : 'signed-out';
  }
}
