import { addDays } from '../day-keys';
import { roundHalfUp } from '../money';
import { MINUTE_MS, startOfZonedDay, toMs, zonedDateOf, zonedDayInfo } from '../zoned-time';

/** A row of `time_entries`. */
export interface PayrollTimeEntry {
  id: string;
  team_member_id: string;
  entry_type: string;
  job_id: string | null;
  clock_in: string;
  clock_out: string | null;
}

/** The paid time of an entry on one day. */
export interface PayrollActivity {
  entryId: string;
  teamMemberId: string;
  date: string;
  hours: number;
  minutes: number;
  entryType: string;
  jobId: string | null;
  /** Counts the days of the entry from 0. */
  part: number;
}

export interface PayrollSkip {
  entryId: string;
  teamMemberId: string;
  reason: 'break' | 'open' | 'empty';
}

const DAY_MINUTES = 24 * 60;

/** Cuts the clocked time into days of the business, as payroll wants it. */
export function buildPayrollActivities(
  entries: readonly PayrollTimeEntry[],
  timeZone: string,
): { activities: PayrollActivity[]; skipped: PayrollSkip[] } {
  const activities: PayrollActivity[] = [];
  const skipped: PayrollSkip[] = [];
  for (const entry of entries) {
    const days = paidDays(entry, timeZone);
    const { id: entryId, team_member_id: teamMemberId, entry_type: entryType, job_id: jobId } = entry;
    if (typeof days === 'string') {
      skipped.push({ entryId, teamMemberId, reason: days });
      continue;
    }
    for (const [part, { date, minutes: total }] of days.entries()) {
      const hours = Math.floor(total / 60);
      activities.push({ entryId, teamMemberId, date, hours, minutes: total % 60, entryType, jobId, part });
    }
  }
  return { activities, skipped };
}

/** Stays the same when a period is sent again, so that nobody is paid twice. */
export function payrollSyncKey(activity: Pick<PayrollActivity, 'entryId' | 'part'>): string {
  return `${activity.entryId}:${activity.part}`;
}

export function payrollActivityHours(activity: Pick<PayrollActivity, 'hours' | 'minutes'>): number {
  return activity.hours + activity.minutes / 60;
}

function paidDays(
  entry: PayrollTimeEntry,
  zone: string,
): PayrollSkip['reason'] | { date: string; minutes: number }[] {
  if (entry.entry_type === 'break') return 'break';
  if (!entry.clock_out) return 'open';
  const days = splitAtMidnights(toMs(entry.clock_in), toMs(entry.clock_out), zone);
  return days.length > 0 ? days : 'empty';
}

function splitAtMidnights(startMs: number, endMs: number, zone: string) {
  const days: { date: string; minutes: number }[] = [];
  let fromMs = startMs;
  while (fromMs < endMs) {
    const date = zonedDateOf(fromMs, zone);
    const toMidnight = Math.min(startOfNextDay(date, zone), endMs);
    const minutes = roundHalfUp((toMidnight - fromMs) / MINUTE_MS);
    if (minutes > 0) days.push({ date, minutes });
    fromMs = toMidnight;
  }
  return days;
}

/** Where clocks skip midnight, `startOfZonedDay` still lies in the old day: go on to where midnight was due. */
function startOfNextDay(date: string, zone: string): number {
  let start = toMs(startOfZonedDay(addDays(date, 1), zone));
  while (zonedDateOf(start, zone) <= date) {
    start += (DAY_MINUTES - zonedDayInfo(start, zone).minutesOfDay) * MINUTE_MS;
  }
  return start;
}
