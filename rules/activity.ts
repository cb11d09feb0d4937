import { isKeyedMessage, type KeyedMessage, type MessageKey, type Translator } from '@/i18n';
import type { PermissionKey } from './permissions';

/** The kinds of activity, each with the permission that lets a member see it. */
export const ACTIVITY_PERMISSIONS = {
  job_created: 'jobs:read',
  job_arrived: 'jobs:read',
  estimate_sent: 'estimates:read',
  estimate_approved: 'estimates:read',
  invoice_raised: 'invoices:read',
  payment_received: 'invoices:read',
  customer_added: 'customers:read',
  plan_started: 'customers:read',
  review_received: 'reviews:read',
} as const satisfies Record<string, PermissionKey>;

export type ActivityKind = keyof typeof ACTIVITY_PERMISSIONS;

export interface ActivityEntry {
  kind: ActivityKind;
  id: string;
  /** ISO 8601, written alike in the whole feed: the order of the texts is the order in time. */
  at: string;
  title: string | KeyedMessage;
  detail?: string | KeyedMessage;
}

export function activityKindKey(kind: ActivityKind): MessageKey {
  return `activity.kind.${kind}`;
}

/** Values go in as they are: a customer's name must never be taken for the key of a text. */
export function sayActivity(t: Translator, label: string | KeyedMessage): string {
  if (!isKeyedMessage(label)) return label;
  return Object.entries(label.values ?? {}).reduce(
    (text, [name, value]) => text.replaceAll(`{${name}}`, () => String(value)),
    t(label.key),
  );
}

const compareTexts = (a: string, b: string) => Number(a > b) - Number(a < b);

/** One page of all the lists, the newest first. */
export function mergeActivity<Entry extends Pick<ActivityEntry, 'at' | 'id'>>(
  lists: readonly (readonly Entry[])[],
  pageSize: number,
): Entry[] {
  return lists
    .flat()
    .sort((a, b) => compareTexts(b.at, a.at) || compareTexts(b.id, a.id))
    .slice(0, pageSize);
}

/** Where the next page starts; null when the feed has ended. */
export function nextActivityCursor(
  page: readonly Pick<ActivityEntry, 'at'>[],
  pageSize: number,
): string | null {
  return page.length < pageSize ? null : (page.at(-1)?.at ?? null);
}
