import type { Session } from '@supabase/supabase-js';
import { BACKEND_URL } from '../config';
import {
  chunkedSecureStorage,
  defaultSessionKeyFor,
  SESSION_KEY,
  withEarlierKeys,
} from './secure-session-storage';

export const sessionStore = withEarlierKeys(chunkedSecureStorage, [defaultSessionKeyFor(BACKEND_URL)]);

/** Who is signed in on this phone, read without the network; the access token may have lapsed. */
export async function storedSession(): Promise<Session | null> {
  const text = await sessionStore.getItem(SESSION_KEY);
  if (!text) return null;
  try {
    const session: Session | null = JSON.parse(text);
    return session?.access_token && session.user?.id ? session : null;
  } catch {
    return null;
  }
}
