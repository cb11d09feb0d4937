import { buildOnce } from './build-once';
import { addDays, startOfMonth } from './day-keys';
import { zoneNameOnDevice } from './zone-name';

/** A moment: an ISO 8601 text with its zone, milliseconds since 1970, or a date. */
export type Instant = string | number | Date;

export interface ZonedDay {
  isoDate: string;
  weekday: number;
  minutesOfDay: number;
}

/** Holds every moment from `startIso` on and before `endIsoExclusive`. */
export interface ZonedWindow {
  startIso: string;
  endIsoExclusive: string;
}

const WALL_TIME = /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}/;
export const MINUTE_MS = 60_000;
export const HOUR_MS = 60 * MINUTE_MS;

export const toMs = (instant: Instant) => new Date(instant).getTime();

const wallClock = buildOnce(
  (zone: string) =>
    new Intl.DateTimeFormat('en-US', {
      timeZone: zoneNameOnDevice(zone),
      hourCycle: 'h23',
      year: 'numeric',
      month: '2-digit',
      day: '2-digit',
      hour: '2-digit',
      minute: '2-digit',
      second: '2-digit',
    }),
);

/** What the zone's clocks and calendars show at the moment, read as if it were UTC. */
function wallMs(instant: Instant, zone: string): number {
  const parts: Partial<Record<Intl.DateTimeFormatPartTypes, number>> = {};
  for (const { type, value } of wallClock(zone).formatToParts(toMs(instant))) parts[type] = Number(value);
  const { year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0 } = parts;
  // Some engines call midnight 24 o'clock.
  return Date.UTC(year, month - 1, day, hour % 24, minute, second);
}

/** How far the zone's clocks are ahead of UTC at the moment. */
export function zoneOffsetMs(instant: Instant, zone: string): number {
  return wallMs(instant, zone) - Math.floor(toMs(instant) / 1000) * 1000;
}

export function zonedDayInfo(instant: Instant, zone = 'UTC'): ZonedDay {
  const wall = new Date(wallMs(instant, zone));
  return {
    isoDate: wall.toISOString().slice(0, 10),
    weekday: wall.getUTCDay(),
    minutesOfDay: wall.getUTCHours() * 60 + wall.getUTCMinutes(),
  };
}

/** Today's day key in the zone. */
export function zonedToday(zone?: string, now: Instant = Date.now()): string {
  return zonedDayInfo(now, zone).isoDate;
}

/** The day key of the moment in the zone; "" for an unreadable moment. */
export function zonedDateOf(instant: Instant, zone?: string): string {
  return Number.isNaN(toMs(instant)) ? '' : zonedDayInfo(instant, zone).isoDate;
}

export function zonedWeekday(instant: Instant, zone?: string): number {
  return Number.isNaN(toMs(instant)) ? 0 : zonedDayInfo(instant, zone).weekday;
}

export function minutesSinceMidnight(instant: Instant, zone?: string): number {
  return zonedDayInfo(instant, zone).minutesOfDay;
}

/** Minutes since midnight in the zone; without a zone, by the device's own clock. */
export function zonedMinutesOfDay(zone?: string, now: Instant = Date.now()): number {
  if (zone !== undefined) return minutesSinceMidnight(now, zone);
  const local = new Date(now);
  return local.getHours() * 60 + local.getMinutes();
}

/** The zone's wall time "YYYY-MM-DDTHH:mm" of the moment; "" for none. */
export function toDateTimeLocalValue(instant: Instant | null | undefined, zone = 'UTC'): string {
  if (instant == null || instant === '' || Number.isNaN(toMs(instant))) return '';
  return new Date(wallMs(instant, zone)).toISOString().slice(0, 16);
}

/** The moment at which the zone's clocks show the wall time; null when the text is none. */
export function fromDateTimeLocalValue(text: string, zone = 'UTC'): string | null {
  const [wallText = ''] = WALL_TIME.exec(text.trim()) ?? [];
  const wall = Date.parse(`${wallText}:00.000Z`);
  if (Number.isNaN(wall)) return null;
  // The offset at the wall time itself may lie on the other side of a clock change: measure again there.
  const guess = wall - zoneOffsetMs(wall, zone);
  return new Date(wall - zoneOffsetMs(guess, zone)).toISOString();
}

export function startOfZonedDay(day: string, zone?: string): string {
  return fromDateTimeLocalValue(`${day}T00:00`, zone) ?? `${day}T00:00:00.000Z`;
}

export function endOfZonedDayExclusive(day: string, zone?: string): string {
  return startOfZonedDay(addDays(day, 1), zone);
}

/** The day by the zone's clocks: 23 or 25 hours long when they change. */
export function zonedDayWindow(day: string, zone?: string): ZonedWindow {
  return { startIso: startOfZonedDay(day, zone), endIsoExclusive: endOfZonedDayExclusive(day, zone) };
}

export function zonedMonthStart(zone?: string, now?: Instant): string {
  return startOfMonth(zonedToday(zone, now));
}

export function zonedMonthWindow(zone?: string, now?: Instant): ZonedWindow {
  const first = zonedMonthStart(zone, now);
  const next = startOfMonth(addDays(first, 32));
  return { startIso: startOfZonedDay(first, zone), endIsoExclusive: startOfZonedDay(next, zone) };
}

export function addMinutes(instant: Instant, minutes: number): string {
  return new Date(toMs(instant) + minutes * MINUTE_MS).toISOString();
}

/** Whether both moments fall on one calendar date of UTC. */
export function isSameDay(a: Instant, b: Instant): boolean {
  return zonedDateOf(a) !== '' && zonedDateOf(a) === zonedDateOf(b);
}

export function isSameInstant(a?: string | null, b?: string | null): boolean {
  if (!a || !b) return (a ?? null) === (b ?? null);
  return a === b || toMs(a) === toMs(b);
}
