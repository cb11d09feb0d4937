import { DAY_MS } from '../day-keys';
import { type Instant, toMs } from '../zoned-time';

/** A customer last seen this many intervals ago has gone elsewhere: no reminder brings them back. */
export const MAX_OVERDUE_MULTIPLIER = 3;

/** A daily sweep that comes a little early must still run. */
const SWEEP_MS = DAY_MS - 5 * 60_000;

export interface ReminderCandidate {
  email?: string | null;
  hasUpcomingWork: boolean;
  equipmentDueAt?: string | null;
  lastServiceAt?: string | null;
  lastRemindedAt?: string | null;
}

/** The same time on the same day of another month, or on its last day when it is shorter. */
export function addMonthsClamped(instant: Instant, months: number): string {
  const date = new Date(instant);
  const month = date.getMonth() + months;
  const lastDay = new Date(date.getFullYear(), month + 1, 0).getDate();
  date.setMonth(month, Math.min(date.getDate(), lastDay));
  return date.toISOString();
}

export function isReminderSweepDue(lastSweepAt: string | null | undefined, now: Instant): boolean {
  const sinceLast = toMs(now) - toMs(lastSweepAt ?? '');
  return Number.isNaN(sinceLast) || sinceLast >= SWEEP_MS;
}

/** NaN when there is no readable moment to count from. */
function monthsAfter(instant: string | null | undefined, months: number): number {
  const ms = toMs(instant ?? '');
  return Number.isNaN(ms) ? ms : toMs(addMonthsClamped(ms, months));
}

export function isServiceReminderDue(
  candidate: ReminderCandidate,
  intervalMonths: number,
  now: Instant,
): boolean {
  const { email, hasUpcomingWork, equipmentDueAt, lastServiceAt, lastRemindedAt } = candidate;
  const at = toMs(now);
  if (!email || hasUpcomingWork || at < monthsAfter(lastRemindedAt, intervalMonths)) return false;
  if (at >= toMs(equipmentDueAt ?? '')) return true;
  const isDue = at >= monthsAfter(lastServiceAt, intervalMonths);
  return isDue && at < monthsAfter(lastServiceAt, intervalMonths * MAX_OVERDUE_MULTIPLIER);
}

export function serviceRemindersDue<Candidate extends ReminderCandidate>(
  candidates: readonly Candidate[],
  intervalMonths: number,
  now: Instant,
): Candidate[] {
  return candidates.filter((candidate) => isServiceReminderDue(candidate, intervalMonths, now));
}
