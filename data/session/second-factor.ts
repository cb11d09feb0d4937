import type { Session } from '@supabase/supabase-js';

/** Whether the session still owes the code of a second factor; nothing when its token can't be read. */
export function owesSecondFactor(session: Session): boolean | undefined {
  const level = assuranceLevel(session.access_token);
  if (!level) return undefined;
  return level !== 'aal2' && (session.user.factors ?? []).some((factor) => factor.status === 'verified');
}

function assuranceLevel(accessToken: string): string | undefined {
  const payload = accessToken.split('.')[1] ?? '';
  try {
    return JSON.parse(atob(payload.replaceAll('-', '+').replaceAll('_', '/'))).aal;
  } catch {
    return undefined;
  }
}
