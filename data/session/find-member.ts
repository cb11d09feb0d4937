import { BusinessSuspendedError, type Membership, resolveMembership } from '@/rules/membership';
import { supabase } from '../backend';
import type { BusinessLook } from './remembered-look';
import { recallMembership } from './remembered-membership';

/** Why a signed-in user may not go on. */
export type SessionProblem = 'no-membership' | 'suspended' | 'unavailable';

export interface Finding {
  membership: Membership | null;
  problem: SessionProblem | null;
  /** Whether the service said who the user is; else it is the phone's own memory, or a refusal. */
  answered: boolean;
}

/** Whom the user acts as; what the phone remembers stands in when the service can't say. */
export async function findMember(userId: string): Promise<Finding> {
  try {
    const membership = await resolveMembership(supabase, userId);
    return { membership, problem: membership ? null : 'no-membership', answered: true };
  } catch (error) {
    if (error instanceof BusinessSuspendedError) {
      return { membership: null, problem: 'suspended', answered: false };
    }
    console.warn('[auth] could not resolve membership', error);
    return recallMember(userId);
  }
}

/** Whom the user acts as by what the phone alone knows. */
export async function recallMember(userId: string): Promise<Finding> {
  const membership = await recallMembership(userId);
  return { membership, problem: membership ? null : 'unavailable', answered: false };
}

/** Whether the account was deleted, also by a request whose answer was lost. */
export async function isUserGone(): Promise<boolean> {
  const { error } = await supabase.auth.getUser();
  return error?.code === 'user_not_found';
}

export async function readBusinessLook(businessId: string): Promise<BusinessLook | null> {
  const { data, error } = await supabase
    .from('businesses')
    .select('primary_color, background_color, language')
    .eq('id', businessId)
    .maybeSingle();
  if (error) {
    console.warn('[theme] could not read the business colours', error);
    return null;
  }
  return {
    brand: { accentHex: data?.primary_color, backgroundHex: data?.background_color },
    language: data?.language ?? undefined,
  };
}
