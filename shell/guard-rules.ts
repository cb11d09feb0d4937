import type { SessionContext } from '@/data/session';

type SessionState = Pick<SessionContext, 'loading' | 'session' | 'membership' | 'problem' | 'mfaPending'>;

/** The first segments of the pages on the way in. */
const ENTRANCES = new Set<string | undefined>(['sign-in', 'forgot-password', 'no-access']);

/** Where the session sends whoever stands on a route of this first segment; null lets them stay. */
export function redirectFor(
  { loading, session, membership, problem, mfaPending }: SessionState,
  segment: string | undefined,
): '/sign-in' | '/no-access' | '/' | null {
  if (loading) return null;
  if (!session) return segment === 'sign-in' || segment === 'forgot-password' ? null : '/sign-in';
  if (mfaPending) return segment === 'sign-in' ? null : '/sign-in';
  if (problem) return segment === 'no-access' ? null : '/no-access';
  if (membership && (segment === 'sign-in' || segment === 'no-access')) return '/';
  return null;
}

/** Whether a page may be there at all: one that is would read its data, whatever lies over it. */
export const isOpen = (
  { membership, problem, mfaPending }: Omit<SessionState, 'loading'>,
  segment: string | undefined,
): boolean => ENTRANCES.has(segment) || (membership !== null && !problem && !mfaPending);
