/*
 * Pins how time entries are classed and how minutes, pay and durations are worked out from clock
 * times.
 */
import { expect, test } from 'vitest';
import { entryMinutes, formatMinutes, payForMinutes, shiftKindOf, totalShiftMinutes } from './shifts';

test.each([
  [{ entry_type: 'break', job_id: 'job-1' }, 'break'],
  [{ entry_type: 'work', job_id: 'job-1' }, 'job'],
  [{ entry_type: null, job_id: '' }, 'work'],
])('%j counts as %s', (entry, kind) => {
  expect(shiftKindOf(entry)).toBe(kind);
});

const shift = (start_time: string, end_time: string, break_minutes = 0) => ({
  start_time,
  end_time,
  break_minutes,
});

test('worked minutes of a shift', () => {
  // Seconds are not read: 990 minutes less 480 less the break of 30 leaves 480.
  expect(entryMinutes(shift('8:00', '16:30:59', 30))).toBe(480);
  expect(entryMinutes(shift('22:00', '06:00'))).toBe(0);
  expect(entryMinutes(shift('', '06:00'))).toBeNaN();
  expect(totalShiftMinutes([])).toBe(0);
});

test('pay rounds halves up; no rate is not a rate of 0', () => {
  // An hour and a half at 1999 is 2998.5, which becomes 2999.
  expect([payForMinutes(90, 1999), payForMinutes(90, 0), payForMinutes(90, null)]).toEqual([2999, 0, null]);
});

test('durations', () => {
  expect([0, 45, 60, 90, 2880].map(formatMinutes)).toEqual(['0m', '45m', '1h', '1h 30m', '48h']);
});
