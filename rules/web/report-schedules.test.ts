/*
 * Checks when a schedule last fell due, whether that occurrence still has to be sent, which dates
 * a report covers and which days of the month are allowed. Current times are passed in, so the
 * results do not depend on the day of the run.
 */
import { expect, test } from 'vitest';
import {
  isReportScheduleDue,
  isValidSendDay,
  lastDueOccurrence,
  type ReportSchedule,
  reportPeriodWindow,
} from './report-schedules';

const daily = { frequency: 'daily', sendHour: 9 };
const monday = { frequency: 'weekly', sendHour: 9, sendWeekday: 1 };
const monthly = { frequency: 'monthly', sendHour: 9, sendDay: 15 };

// New York is four hours behind UTC on these days.
test.each<[ReportSchedule, string, string | null]>([
  [daily, '2024-06-10T12:30Z', '2024-06-09T13:00'],
  [daily, '2024-06-10T13:00Z', '2024-06-10T13:00'],
  [monday, '2024-06-10T12:00Z', '2024-06-03T13:00'],
  [monday, '2024-06-10T14:00Z', '2024-06-10T13:00'],
  [monthly, '2024-06-10T12:00Z', '2024-05-15T13:00'],
  [{ ...monthly, sendDay: 31 }, '2024-06-30T12:00Z', '2024-06-28T13:00'],
  [{ ...monthly, frequency: 'hourly' }, '2024-06-20T12:00Z', '2024-06-15T13:00'],
  [{ ...daily, sendHour: 25 }, '2024-06-10T12:00Z', '2024-06-10T03:00'],
  [{ ...daily, sendHour: -3.5 }, '2024-06-10T12:00Z', '2024-06-10T04:00'],
  [{ ...daily, sendHour: null }, '2024-06-10T12:00Z', null],
  [{ ...monday, sendWeekday: undefined }, '2024-06-10T12:00Z', null],
  [{ ...monthly, sendDay: undefined }, '2024-06-10T12:00Z', null],
])('%j at %s last fell due at %s', (schedule, now, expected) => {
  // Hours are cut to 0 to 23: 25 becomes 23:00 on the 9th, which is 03:00Z on the 10th, and -3.5
  // becomes midnight. Day 31 becomes 28, and an unknown frequency is treated as monthly.
  const occurrence = lastDueOccurrence(schedule, now, 'America/New_York');
  expect(occurrence && new Date(occurrence).toISOString()).toBe(expected && `${expected}:00.000Z`);
});

test.each([
  ['2024-06-10T08:59:00Z', null, true],
  ['2024-06-10T09:00:00Z', null, false],
  ['lately', null, true],
  [null, '2024-06-10T09:01:00Z', false],
  [null, '2024-06-10T09:00:00Z', true],
  [null, null, true],
])('last sent at %s and made at %s, it is due: %s', (lastSentAt, createdAt, due) => {
  // The occurrence is at 09:00. A sending at that very moment settles it, but a schedule made at
  // that moment is still due.
  expect(isReportScheduleDue(daily, lastSentAt, '2024-06-10T10:00:00Z', 'UTC', createdAt)).toBe(due);
});

// Weeks start on Monday: 9 June 2024 is a Sunday and still belongs to the week of the 3rd.
test.each([
  ['previousDay', '2024-03-01', '2024-02-29', '2024-02-29'],
  ['previousWeek', '2024-06-09', '2024-05-27', '2024-06-02'],
  ['previousWeek', '2024-06-10', '2024-06-03', '2024-06-09'],
  ['previousMonth', '2024-03-15', '2024-02-01', '2024-02-29'],
  ['monthToDate', '2024-03-01', '2024-03-01', '2024-03-01'],
])('%s on %s goes from %s to %s', (period, today, from, to) => {
  expect(reportPeriodWindow(period, `${today}T12:00:00Z`)).toEqual({ from, to });
});

test('a report can be sent on the days that every month has', () => {
  // The text '5' is refused because `Number.isInteger` does not convert.
  expect([1, 28, 0, 29, 2.5, '5'].map(isValidSendDay)).toEqual([true, true, false, false, false, false]);
});
