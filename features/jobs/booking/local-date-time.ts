import { addMinutes, fromDateTimeLocalValue, isValidTimeZone, toDateTimeLocalValue } from '@/rules';
import { timeLabel } from '@/ui';

/**
 * A wall time in the business's zone, written "YYYY-MM-DDTHH:MM". It is sent as it was chosen, and the service
 * turns it into a moment: the phone may be in another zone.
 */
export type LocalDateTime = string;

/** When work is planned, by the business's clocks. */
export interface Slot {
  /** A day key; null while the work is on no day. */
  day: string | null;
  /** The start, counted from midnight. */
  minutes: number | null;
  durationMinutes: number;
}

/** `minutes` count from midnight. */
export function toLocalDateTime(day: string | null, minutes: number | null): LocalDateTime | null {
  return day && minutes !== null ? `${day}T${timeLabel(minutes)}` : null;
}

/** When the work ends by the business's clocks, which may change during a late job's night. */
export function endOfSlot(
  day: string | null,
  minutes: number | null,
  durationMinutes: number,
  businessZone: string,
): LocalDateTime | null {
  const zone = isValidTimeZone(businessZone) ? businessZone : 'UTC';
  const start = fromDateTimeLocalValue(toLocalDateTime(day, minutes) ?? '', zone);
  return start && toDateTimeLocalValue(addMinutes(start, durationMinutes), zone);
}
