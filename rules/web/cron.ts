/*
 * Parses five-field cron expressions into sets of allowed numbers, and tells from them whether an
 * instant matches, when the next run falls and whether one is due; it also puts common schedules
 * into words. Everything hangs on parseCron, which gives null for a malformed expression; the
 * functions that take a text turn that into null, false or the text as written.
 */
import { DAY_MS, WEEKDAY_NAMES_SUN_FIRST } from '../day-keys';
import { twoDigits } from '../text';
import { HOUR_MS, type Instant, MINUTE_MS, toMs } from '../zoned-time';

/** A cron expression's five fields, read by the clocks of UTC. */
export interface CronSchedule {
  minutes: ReadonlySet<number>;
  hours: ReadonlySet<number>;
  daysOfMonth: ReadonlySet<number>;
  months: ReadonlySet<number>;
  /** 0 is Sunday. */
  daysOfWeek: ReadonlySet<number>;
  /** When both kinds of day are restricted, either is enough. */
  restrictedDayOfMonth: boolean;
  restrictedDayOfWeek: boolean;
}

/** The 29th of February comes at least once in four years, other dates sooner or never. */
const SEARCH_MS = 4 * 366 * DAY_MS;

const fieldsOf = (expression: string) => expression.trim().split(/\s+/);

export function parseCron(expression: string): CronSchedule | null {
  const fields = fieldsOf(expression);
  // Missing fields become "", which parseField refuses; surplus ones go unseen here and are caught
  // by the length check.
  const [minute = '', hour = '', dayOfMonth = '', month = '', dayOfWeek = ''] = fields;
  const minutes = parseField(minute, 0, 59);
  const hours = parseField(hour, 0, 23);
  const daysOfMonth = parseField(dayOfMonth, 1, 31);
  const months = parseField(month, 1, 12);
  // Sunday may be 0 or 7. Folding 7 to 0 waits until ranges are expanded, so that 5-7 is valid and
  // becomes 5, 6, 0.
  const daysOfWeek = parseField(dayOfWeek, 0, 7);
  if (fields.length !== 5 || !minutes || !hours || !daysOfMonth || !months || !daysOfWeek) return null;
  return {
    minutes,
    hours,
    daysOfMonth,
    months,
    daysOfWeek: new Set(Array.from(daysOfWeek, (day) => day % 7)),
    restrictedDayOfMonth: dayOfMonth !== '*',
    restrictedDayOfWeek: dayOfWeek !== '*',
  };
}

/** "*", a number or a range, each with an optional step. */
const ITEM = /^(?:\*|(\d+)(?:-(\d+))?)(?:\/(\d+))?$/;

/**
 * One bad item spoils the whole field; values named twice merge in the set.
 */
function parseField(field: string, lowest: number, highest: number): Set<number> | null {
  const values = new Set<number>();
  for (const item of field.split(',')) {
    const match = ITEM.exec(item);
    if (!match) return null;
    const [, first, last, step] = match;
    const from = Number(first ?? lowest);
    // With no end given, "*" and a stepped start run to the top of the field, a lone number only
    // to itself: as minutes, 5/15 gives 5, 20, 35 and 50, but 5 just 5.
    const to = Number(last ?? (first === undefined || step ? highest : first));
    const by = Number(step ?? 1);
    if (from < lowest || to > highest || from > to || by < 1) return null;
    for (let value = from; value <= to; value += by) values.add(value);
  }
  return values;
}

export function isValidCron(expression: string): boolean {
  return parseCron(expression) !== null;
}

function fallsOnDay(schedule: CronSchedule, date: Date): boolean {
  const inMonth = schedule.daysOfMonth.has(date.getUTCDate());
  const inWeek = schedule.daysOfWeek.has(date.getUTCDay());
  const eitherWill = schedule.restrictedDayOfMonth && schedule.restrictedDayOfWeek;
  // If a field is "*", its set holds every day, so "&&" leaves the decision to the other one.
  return eitherWill ? inMonth || inWeek : inMonth && inWeek;
}

export function cronMatches(schedule: CronSchedule, instant: Instant): boolean {
  const date = new Date(instant);
  return (
    schedule.months.has(date.getUTCMonth() + 1) &&
    fallsOnDay(schedule, date) &&
    schedule.hours.has(date.getUTCHours()) &&
    schedule.minutes.has(date.getUTCMinutes())
  );
}

/** The first run after the minute of `from`; null when there is none. */
export function nextCronRun(expression: string, from: Instant = Date.now()): string | null {
  const schedule = parseCron(expression);
  if (!schedule) return null;
  const end = toMs(from) + SEARCH_MS;
  // Starting at the next full minute keeps a run at `from` itself out, which isCronDue needs so as
  // not to count the last run again.
  let next = startOf(MINUTE_MS, toMs(from)) + MINUTE_MS;
  // Each pass skips the largest unit that doesn't fit and lands on the start of the next one, so
  // no match is jumped over. The checks then begin again at the month, as a jump may have crossed
  // into a new one.
  while (next <= end) {
    const date = new Date(next);
    if (!schedule.months.has(date.getUTCMonth() + 1)) {
      // Month 12 carries over into January of the next year.
      next = Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + 1);
    } else if (!fallsOnDay(schedule, date)) {
      next = startOf(DAY_MS, next) + DAY_MS;
    } else if (!schedule.hours.has(date.getUTCHours())) {
      next = startOf(HOUR_MS, next) + HOUR_MS;
    } else if (!schedule.minutes.has(date.getUTCMinutes())) {
      next += MINUTE_MS;
    } else {
      return date.toISOString();
    }
  }
  return null;
}

/**
 * Works for days and hours because UTC days in epoch milliseconds all have the same length.
 */
const startOf = (unitMs: number, ms: number) => Math.floor(ms / unitMs) * unitMs;

export function isCronDue(
  expression: string,
  lastRunAt: Instant | null | undefined,
  now: Instant = Date.now(),
): boolean {
  // A schedule that has never run is due at once, if it is valid.
  if (lastRunAt == null) return isValidCron(expression);
  const next = nextCronRun(expression, lastRunAt);
  return next !== null && toMs(next) <= toMs(now);
}

const isNumber = (field: string) => /^\d+$/.test(field);

/** The usual schedules in words; any other as it was written. */
export function describeCron(expression: string): string {
  const asWritten = expression.trim();
  const [minute = '', hour = '', day = '', month = '', weekday = ''] = fieldsOf(expression);
  if (!isValidCron(expression) || month !== '*') return asWritten;
  const isEveryDay = day === '*' && weekday === '*';
  const [, minuteStep] = /^\*\/(\d+)$/.exec(minute) ?? [];
  const [, hourStep] = /^\*\/(\d+)$/.exec(hour) ?? [];

  if (isEveryDay && hour === '*' && minute === '*') return 'Every minute';
  if (isEveryDay && hour === '*' && minuteStep) return `Every ${minuteStep} minutes`;
  // From here on the minute must be a single number, and after the like check below the hour too;
  // lists and ranges fall back to the text.
  if (!isNumber(minute)) return asWritten;
  const pastTheHour = `:${twoDigits(Number(minute))}`;
  if (isEveryDay && hour === '*') return `Hourly at ${pastTheHour}`;
  if (isEveryDay && hourStep) return `Every ${hourStep} hours, at ${pastTheHour}`;
  if (!isNumber(hour)) return asWritten;
  const time = `${twoDigits(Number(hour))}${pastTheHour} UTC`;
  if (isEveryDay) return `Daily at ${time}`;
  if (day === '*' && /^\d$/.test(weekday)) {
    return `Weekly on ${WEEKDAY_NAMES_SUN_FIRST[Number(weekday) % 7]} at ${time}`;
  }
  if (weekday === '*' && isNumber(day)) return `Monthly on the ${ordinal(Number(day))} at ${time}`;
  return asWritten;
}

function ordinal(day: number): string {
  const isTeen = day >= 11 && day <= 13;
  // 11 to 13 take "th" despite their last digit; 4 to 9 find nothing in the list and get it too.
  // So 22nd, but 11th and 30th.
  return `${day}${(!isTeen && ['th', 'st', 'nd', 'rd'][day % 10]) || 'th'}`;
}
