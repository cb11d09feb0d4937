import { DAY_MS } from './day-keys';
import { fromDateTimeLocalValue, type Instant, toMs, zonedDayInfo } from './zoned-time';

export interface WorkingHoursRow {
  /** 0 is Sunday. */
  day: number;
  isOpen: boolean;
  openTime?: string | null;
  closeTime?: string | null;
}

export interface WorkingHoursWindow {
  /** The business has given its hours. */
  configured: boolean;
  isOpenNow: boolean;
  closesAtIso: string | null;
}

/** Today's opening hours in the business's zone. Hours that began the evening before are not seen. */
export function workingHoursWindow(
  rows: readonly WorkingHoursRow[] | null | undefined,
  zone = 'UTC',
  now: Instant = Date.now(),
): WorkingHoursWindow {
  if (!Array.isArray(rows) || rows.length === 0) {
    return { configured: false, isOpenNow: false, closesAtIso: null };
  }
  const closed = { configured: true, isOpenNow: false, closesAtIso: null };
  const today = zonedDayInfo(now, zone);
  const hours = rows.find((row) => row.day === today.weekday);
  if (!hours?.isOpen || !hours.openTime || !hours.closeTime) return closed;

  const open = fromDateTimeLocalValue(`${today.isoDate}T${hours.openTime}`, zone);
  const close = fromDateTimeLocalValue(`${today.isoDate}T${hours.closeTime}`, zone);
  if (!open || !close) return closed;
  // Closing at or before opening means hours that run past midnight.
  const closeAt = toMs(close) > toMs(open) ? toMs(close) : toMs(close) + DAY_MS;
  const isOpenNow = toMs(open) <= toMs(now) && toMs(now) < closeAt;
  return { configured: true, isOpenNow, closesAtIso: new Date(closeAt).toISOString() };
}
