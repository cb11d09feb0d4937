/**
 * A day key is a calendar date "YYYY-MM-DD" without a zone of its own. Its arithmetic runs at midnight UTC,
 * so neither the device's zone nor a change of the clocks can move it.
 */
const DAY_KEY = /^\d{4}-\d{2}-\d{2}$/;

export const DAY_MS = 86_400_000;

export const WEEKDAY_LABELS_MON_FIRST = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'] as const;

/** A weekday's number is its place in this list: 0 is Sunday. */
export const WEEKDAY_NAMES_SUN_FIRST = [
  'Sunday',
  'Monday',
  'Tuesday',
  'Wednesday',
  'Thursday',
  'Friday',
  'Saturday',
] as const;

/** Midnight UTC of the day in milliseconds; NaN when the text is not a date. */
export function dayToMs(day: string): number {
  return DAY_KEY.test(day) ? Date.parse(`${day}T00:00:00.000Z`) : Number.NaN;
}

/** The UTC date of a moment; an unreadable one throws. */
export function msToDay(ms: number): string {
  return new Date(ms).toISOString().slice(0, 10);
}

export function addDays(day: string, days: number): string {
  return msToDay(dayToMs(day) + days * DAY_MS);
}

export function weekdayOfDate(day: string): number {
  return new Date(dayToMs(day)).getUTCDay() || 0;
}

/** The Monday of the day's week. */
export function startOfWeek(day: string): string {
  return addDays(day, -((weekdayOfDate(day) + 6) % 7));
}

export function startOfMonth(day: string): string {
  return `${day.slice(0, 7)}-01`;
}

export function daysInMonth(day: string): number {
  const first = new Date(dayToMs(startOfMonth(day)));
  return new Date(Date.UTC(first.getUTCFullYear(), first.getUTCMonth() + 1, 0)).getUTCDate();
}

/** The first day of the month that lies `months` after the day's own. */
export function addMonths(day: string, months: number): string {
  const first = new Date(dayToMs(startOfMonth(day)));
  return msToDay(first.setUTCMonth(first.getUTCMonth() + months));
}

/** The same day of the month, `months` later, or that month's last day when it is shorter. */
export function addMonthsToIsoDate(day: string, months: number): string {
  const month = addMonths(day, months);
  const dayOfMonth = Math.min(Number(day.slice(8, 10)), daysInMonth(month));
  return addDays(month, dayOfMonth - 1);
}
