import { DAY_MS } from '@/rules';
import type { Membership } from '@/rules/membership';
import { readJson, removeJson, writeJson } from '../file-store';

const DOCUMENT = 'membership';
const LONGEST_USE = 14 * DAY_MS;

interface Remembered {
  userId: string;
  membership: Membership;
  savedAt: number;
}

export function rememberMembership(userId: string, membership: Membership): Promise<void> {
  const remembered: Remembered = { userId, membership, savedAt: Date.now() };
  return writeJson(DOCUMENT, remembered);
}

const FIELDS: Record<keyof Membership, true> = {
  businessId: true,
  teamMemberId: true,
  role: true,
  roleName: true,
  permissions: true,
  widgetPermissions: true,
  fullName: true,
};

/** Another build of the app may have written down less than this one needs. */
const isWhole = (membership: Membership): boolean =>
  Object.keys(FIELDS).every((field) => field in membership);

/** The user's membership as the service last gave it, for when it can't be asked. */
export async function recallMembership(userId: string): Promise<Membership | null> {
  const remembered = await readJson<Remembered>(DOCUMENT);
  if (remembered?.userId !== userId || Date.now() - remembered.savedAt > LONGEST_USE) return null;
  return isWhole(remembered.membership) ? remembered.membership : null;
}

export const forgetMembership = (): Promise<void> => removeJson(DOCUMENT);
