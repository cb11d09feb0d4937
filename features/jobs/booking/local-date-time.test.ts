import { expect, test } from 'vitest';
import { endOfSlot, toLocalDateTime } from './local-date-time';

test('a start is a reading of the wall clock; midnight is one too', () => {
  expect(toLocalDateTime('2025-03-04', 420)).toBe('2025-03-04T07:00');
  expect(toLocalDateTime('2025-03-04', 0)).toBe('2025-03-04T00:00');
  expect(toLocalDateTime('2025-03-04', null)).toBeNull();
  expect(toLocalDateTime(null, 420)).toBeNull();
});

test.each([
  ['an hour', '2025-03-04', 420, 60, 'Europe/London', '2025-03-04T08:00'],
  ['past midnight', '2025-03-04', 1140, 480, 'Europe/London', '2025-03-05T03:00'],
  ['the night the clocks go forward', '2025-03-29', 1140, 480, 'Europe/London', '2025-03-30T04:00'],
  ['the night they go back', '2025-10-25', 1140, 480, 'Europe/London', '2025-10-26T02:00'],
  ['that night elsewhere', '2025-03-29', 1140, 480, 'America/New_York', '2025-03-30T03:00'],
  ['a zone that the phone lacks', '2025-03-29', 1140, 480, 'Moon/Tranquility', '2025-03-30T03:00'],
])('the end, by the clocks of the business: %s', (_case, day, minutes, duration, zone, end) => {
  expect(endOfSlot(day, minutes, duration, zone)).toBe(end);
});
