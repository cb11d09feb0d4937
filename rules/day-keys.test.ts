/*
 * Tries day arithmetic at leap days, year ends and week borders.
 */
import { expect, test } from 'vitest';
import { addDays, addMonths, daysInMonth, startOfWeek, weekdayOfDate } from './day-keys';

// 2 June 2024 is a Sunday, number 0, so its week began (0 + 6) % 7 = 6 days earlier, on 27 May.
test.each([
  [addDays('2024-02-28', 1), '2024-02-29'],
  [addDays('2023-12-31', 1), '2024-01-01'],
  [addDays('2024-03-01', -1), '2024-02-29'],
  [startOfWeek('2024-06-02'), '2024-05-27'],
  [startOfWeek('2024-06-03'), '2024-06-03'],
  [startOfWeek('2023-12-31'), '2023-12-25'],
  [addMonths('2024-01-31', 1), '2024-02-01'],
  [addMonths('2024-03-15', -3), '2023-12-01'],
  [daysInMonth('2024-02-10'), 29],
  [daysInMonth('2100-02-10'), 28],
  [weekdayOfDate('2024-06-02'), 0],
])('day arithmetic: %s is %s', (found, expected) => {
  expect(found).toBe(expected);
});

test('a text that is no date', () => {
  // Only functions that write a day back throw; the others return NaN or 0.
  expect(() => addDays('someday', 1)).toThrow(RangeError);
  expect(daysInMonth('someday')).toBeNaN();
  expect(weekdayOfDate('someday')).toBe(0);
});
