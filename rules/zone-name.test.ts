/*
 * Checks that zone validation, day keys and date text all work for Europe/Kyiv where Intl rejects
 * that name.
 */
import { expect, test, vi } from 'vitest';
import { formatDate } from './date-text';
import { isValidTimeZone } from './time-zones';
import { zonedDateOf } from './zoned-time';

test('a business in Kyiv keeps its days on a phone that knows the city by its earlier name only', () => {
  // The real constructor is kept before the spy replaces it; otherwise olderPhone would call
  // itself without end.
  const { DateTimeFormat } = Intl;
  vi.spyOn(Intl, 'DateTimeFormat').mockImplementation(function olderPhone(locale, options) {
    if (options?.timeZone === 'Europe/Kyiv') throw new RangeError('Unknown time zone');
    return new DateTimeFormat(locale, options);
  });
  // Kyiv is three hours ahead in summer, so this is 00:30 on 2 June there.
  const lateEvening = '2024-06-01T21:30:00Z';
  expect(isValidTimeZone('Europe/Kyiv')).toBe(true);
  expect(zonedDateOf(lateEvening, 'Europe/Kyiv')).toBe('2024-06-02');
  expect(formatDate(lateEvening, 'Europe/Kyiv')).toBe('Jun 2, 2024');
});
