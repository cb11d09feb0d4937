/*
 * Writes moments and day keys as text in a given zone and language. The exported functions pick a
 * style and pass through `write`, which fetches a kept formatter from `dateFormat`.
 */
import { buildOnce } from './build-once';
import { dayToMs } from './day-keys';
import { formattingLocale } from './formatting-locale';
import { zoneNameOnDevice } from './zone-name';
import { type Instant, minutesSinceMidnight, toMs } from './zoned-time';

const STYLES = {
  date: { dateStyle: 'medium' },
  dateTime: { dateStyle: 'medium', timeStyle: 'short' },
  time: { timeStyle: 'short' },
  month: { month: 'long', year: 'numeric' },
  dayOfMonth: { month: 'short', day: 'numeric' },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

/**
 * One formatter is kept per style, zone and locale, so whatever else shapes the output must become
 * an argument too.
 */
const dateFormat = buildOnce(
  (style: keyof typeof STYLES, zone: string, locale: string) =>
    new Intl.DateTimeFormat(locale, { ...STYLES[style], timeZone: zoneNameOnDevice(zone) }),
);

/**
 * The language is resolved to a locale first, so languages that share a locale share a formatter.
 */
function write(style: keyof typeof STYLES, instant: Instant, zone: string, language?: string | null) {
  return dateFormat(style, zone, formattingLocale(language)).format(toMs(instant));
}

export function formatDate(instant: Instant, zone = 'UTC', language?: string | null): string {
  return write('date', instant, zone, language);
}

export function formatDateTime(instant: Instant, zone = 'UTC', language?: string | null): string {
  return write('dateTime', instant, zone, language);
}

export function formatTimeOfDay(instant: Instant, zone = 'UTC', language?: string | null): string {
  return write('time', instant, zone, language);
}

/**
 * A day key stands for midnight UTC, so it has to be written in UTC: in a zone behind it,
 * "2024-05-01" would read as April.
 */
export function formatMonthLabel(day: string, language?: string | null): string {
  return write('month', dayToMs(day), 'UTC', language);
}

export function formatShortDate(day: string, language?: string | null): string {
  return write('dayOfMonth', dayToMs(day), 'UTC', language);
}

/** A job stored at local midnight is a job for the day: it shows no time. */
export function formatJobSlot(instant: Instant, zone = 'UTC', language?: string | null): string {
  // Midnight is judged in the same zone the text is written in; 22:00Z in June is midnight in
  // Berlin but not in UTC.
  return write(minutesSinceMidnight(instant, zone) === 0 ? 'date' : 'dateTime', instant, zone, language);
}

/** The appointment as its customer reads it: an arrival window where the business promises one. */
export function formatAppointmentForCustomer(
  start: Instant,
  end: Instant | null | undefined,
  isWindow: boolean,
  zone = 'UTC',
  language?: string | null,
  template = '{date}, between {from} and {to}',
): string {
  if (!isWindow || !end) return formatDateTime(start, zone, language);
  // Functions as replacements keep any "$" in the inserted text literal. A placeholder is filled
  // only where it first occurs.
  return template
    .replace('{date}', () => formatDate(start, zone, language))
    .replace('{from}', () => formatTimeOfDay(start, zone, language))
    .replace('{to}', () => formatTimeOfDay(end, zone, language));
}
