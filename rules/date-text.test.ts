/*
 * Fixes the written form of dates by zone and language.
 */
import { expect, test } from 'vitest';
import { formatAppointmentForCustomer, formatDate, formatJobSlot, formatMonthLabel } from './date-text';

/**
 * Formatters may put a special narrow space before "AM"; this makes it a plain one for comparing.
 */
const plain = (text: string) => text.replace(/\s/g, ' ');

test('a job at local midnight has a day and no time', () => {
  // Berlin is two hours ahead of UTC in June, so 22:00Z is midnight on 2 June, and one minute
  // later the time shows.
  expect(formatJobSlot('2024-06-01T22:00:00Z', 'Europe/Berlin', 'en')).toBe('Jun 2, 2024');
  expect(plain(formatJobSlot('2024-06-01T22:01:00Z', 'Europe/Berlin', 'en'))).toBe('Jun 2, 2024, 12:01 AM');
});

test('dates follow the language', () => {
  expect(formatDate('2024-06-01T22:00:00Z', 'Europe/Berlin', 'de')).toBe('02.06.2024');
  expect(formatMonthLabel('2024-05-31', 'fr')).toBe('mai 2024');
  // An unreadable date throws rather than printing nonsense.
  expect(() => formatDate('soon')).toThrow(RangeError);
});

test('an appointment names its arrival window only where one is promised', () => {
  const [start, end] = ['2024-06-03T07:00:00Z', '2024-06-03T09:30:00Z'];
  const window = formatAppointmentForCustomer(
    start,
    end,
    true,
    'Europe/Berlin',
    'de',
    '{date}: {from} bis {to}',
  );
  expect(window).toBe('03.06.2024: 09:00 bis 11:30');
  expect(formatAppointmentForCustomer(start, end, false, 'Europe/Berlin', 'de')).toBe('03.06.2024, 09:00');
});
