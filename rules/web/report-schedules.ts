import { addDays, addMonths, startOfMonth, startOfWeek, weekdayOfDate } from '../day-keys';
import { twoDigits } from '../text';
import { fromDateTimeLocalValue, type Instant, toMs, zonedToday } from '../zoned-time';

export const REPORT_SCHEDULE_FREQUENCIES = ['daily', 'weekly', 'monthly'] as const;
export type ReportScheduleFrequency = (typeof REPORT_SCHEDULE_FREQUENCIES)[number];

/** "saved": the dates that were saved with the report. */
export const REPORT_PERIODS = [
  'previousDay',
  'previousWeek',
  'previousMonth',
  'monthToDate',
  'saved',
] as const;
export type ReportPeriod = (typeof REPORT_PERIODS)[number];

export interface ReportSchedule {
  frequency: string;
  /** By the business's clock. */
  sendHour?: number | null;
  /** 0 is Sunday. */
  sendWeekday?: number | null;
  sendDay?: number | null;
}

/** Both days included. */
export interface ReportWindow {
  from: string;
  to: string;
}

/** Every month has it. */
const LAST_SEND_DAY = 28;

export function isReportScheduleFrequency(value: unknown): value is ReportScheduleFrequency {
  return REPORT_SCHEDULE_FREQUENCIES.some((frequency) => frequency === value);
}

export function isReportPeriod(value: unknown): value is ReportPeriod {
  return REPORT_PERIODS.some((period) => period === value);
}

export function defaultPeriodFor(frequency: string): ReportPeriod {
  if (frequency === 'daily') return 'previousDay';
  return frequency === 'weekly' ? 'previousWeek' : 'previousMonth';
}

export function isValidSendDay(value: unknown): boolean {
  return Number.isInteger(value) && Number(value) >= 1 && Number(value) <= LAST_SEND_DAY;
}

/** NaN for a missing number: no day and no hour matches it. */
function within(minimum: number, maximum: number, value?: number | null): number {
  return Math.min(Math.max(Math.trunc(value ?? Number.NaN), minimum), maximum);
}

/** The days on which the schedule may last have fallen due, the latest first. */
function possibleDays(schedule: ReportSchedule, today: string): string[] {
  if (schedule.frequency === 'daily') return [today, addDays(today, -1)];
  if (schedule.frequency === 'weekly') {
    const weekday = within(0, 6, schedule.sendWeekday);
    const lately = Array.from({ length: 9 }, (_, daysBack) => addDays(today, -daysBack));
    return lately.filter((day) => weekdayOfDate(day) === weekday);
  }
  const day = twoDigits(within(1, LAST_SEND_DAY, schedule.sendDay));
  return [today, addMonths(today, -1)].map((month) => `${month.slice(0, 7)}-${day}`);
}

/** When the schedule last fell due, in milliseconds; null for one that never does. */
export function lastDueOccurrence(schedule: ReportSchedule, now: Instant, zone = 'UTC'): number | null {
  const hour = twoDigits(within(0, 23, schedule.sendHour));
  const moments = possibleDays(schedule, zonedToday(zone, now)).map((day) =>
    toMs(fromDateTimeLocalValue(`${day}T${hour}:00`, zone) ?? Number.NaN),
  );
  return moments.find((moment) => moment <= toMs(now)) ?? null;
}

/** A schedule that was made after its hour waits for the next one. */
export function isReportScheduleDue(
  schedule: ReportSchedule,
  lastSentAt: string | null | undefined,
  now: Instant,
  zone?: string,
  createdAt?: string | null,
): boolean {
  const occurrence = lastDueOccurrence(schedule, now, zone);
  if (occurrence === null) return false;
  if (lastSentAt) return !(toMs(lastSentAt) >= occurrence);
  return !(toMs(createdAt ?? '') > occurrence);
}

/** The dates that a report sent now is about. */
export function reportPeriodWindow(period: string, now: Instant, zone?: string): ReportWindow | null {
  const today = zonedToday(zone, now);
  switch (period) {
    case 'saved':
      return null;
    case 'previousDay':
      return { from: addDays(today, -1), to: addDays(today, -1) };
    case 'previousWeek':
      return { from: addDays(startOfWeek(today), -7), to: addDays(startOfWeek(today), -1) };
    case 'previousMonth':
      return { from: addMonths(today, -1), to: addDays(startOfMonth(today), -1) };
    default:
      return { from: startOfMonth(today), to: today };
  }
}
