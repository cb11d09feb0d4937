import { addDays, addMonthsToIsoDate } from './day-keys';
import { isValidTimeZone } from './time-zones';
import { fromDateTimeLocalValue, toDateTimeLocalValue } from './zoned-time';

export const RECURRENCE_FREQUENCIES = ['weekly', 'biweekly', 'monthly'] as const;

export type RecurrenceFrequency = (typeof RECURRENCE_FREQUENCIES)[number];

export function isRecurrenceFrequency(value: unknown): value is RecurrenceFrequency {
  return RECURRENCE_FREQUENCIES.some((frequency) => frequency === value);
}

/**
 * The start of the series' booking with this index, at the first one's wall time. Each is counted from the
 * first, so a series that starts on the 31st comes back to the 31st after a shorter month.
 */
export function recurrenceOccurrence(
  firstStart: string,
  frequency: RecurrenceFrequency,
  index: number,
  zone = 'UTC',
): string {
  const knownZone = isValidTimeZone(zone) ? zone : 'UTC';
  const [firstDay, time] = toDateTimeLocalValue(firstStart, knownZone).split('T');
  if (!firstDay) return firstStart;
  const day =
    frequency === 'monthly'
      ? addMonthsToIsoDate(firstDay, index)
      : addDays(firstDay, (frequency === 'weekly' ? 7 : 14) * index);
  return fromDateTimeLocalValue(`${day}T${time}`, knownZone) ?? firstStart;
}
