import { DAY_MS } from '@/rules';
import { keepValue } from '../kept-value';
import type { OutboxItem } from './item';
import { isMembers } from './store';

/** A write that the service has, and that what the phone has read may not know of yet. */
interface SentWrite extends Pick<OutboxItem, 'id' | 'kind' | 'payload' | 'jobId'> {
  ownerUserId?: string;
  ownerBusinessId?: string;
  /** Milliseconds since the epoch. */
  sentAt: number;
}

/** Saved reads are not used for longer. */
const LONGEST_USE = 3 * DAY_MS;

/** The kinds that a screen shows, or the next write builds on, before they are read back. */
const OF_USE = new Set<OutboxItem['kind']>([
  'job-stage',
  'checklist-item',
  'safety-field',
  'job-photo',
  'job-signature',
]);

const isOfUse = ({ sentAt }: SentWrite) => Math.abs(Date.now() - sentAt) < LONGEST_USE;

export const sentWrites = keepValue<readonly SentWrite[]>('sent-writes', [], {
  afterRestart: (stored) => stored.filter(isOfUse),
});

export function rememberSent(item: OutboxItem): void {
  if (!OF_USE.has(item.kind)) return;
  const { id, kind, payload, jobId, ownerUserId, ownerBusinessId } = item;
  const sent = { id, kind, payload, jobId, ownerUserId, ownerBusinessId, sentAt: Date.now() };
  sentWrites.edit((all) => [...all.filter(isOfUse), sent]);
}

/** The member signs out. */
export const forgetSent = (): void =>
  sentWrites.edit((all) => (all.some(isMembers) ? all.filter((sent) => !isMembers(sent)) : all));
