/*
 * Checks when a customer is due a reminder and when the daily sweep may run again, all against one
 * fixed moment, so the day of the test run plays no part.
 */
import { expect, test } from 'vitest';
import { addMonthsClamped, isReminderSweepDue, isServiceReminderDue } from './service-reminders';

const now = '2027-05-20T12:00:00.000Z';
const ada = { email: 'ada@example.com', hasUpcomingWork: false };

// Twelve months make the window run from one to three years after the last service. The first day
// counts and the last does not: 2024-05-20 is exactly 36 months back and no longer due.
test.each([
  [{ lastServiceAt: '2026-05-20T12:00:00Z' }, true],
  [{ lastServiceAt: '2026-05-21T12:00:00Z' }, false],
  [{ lastServiceAt: '2024-05-21T12:00:00Z' }, true],
  [{ lastServiceAt: '2024-05-20T12:00:00Z' }, false],
  [{ lastServiceAt: '2026-05-20T12:00:00Z', lastRemindedAt: '2026-11-20T12:00:00Z' }, false],
  [{ lastServiceAt: '2026-05-20T12:00:00Z', lastRemindedAt: '2026-05-20T12:00:00Z' }, true],
  [{ lastServiceAt: '2026-05-20T12:00:00Z', hasUpcomingWork: true }, false],
  [{ lastServiceAt: '2026-05-20T12:00:00Z', email: null }, false],
  [{ equipmentDueAt: '2020-01-01T00:00:00Z' }, true],
  [{ equipmentDueAt: '2027-05-21T12:00:00Z' }, false],
  [{ equipmentDueAt: 'soon', lastServiceAt: 'once' }, false],
])('a yearly reminder for %j is due: %s', (facts, due) => {
  expect(isServiceReminderDue({ ...ada, ...facts }, 12, now)).toBe(due);
});

test('a month without the day ends on its last one', () => {
  // Built in local time because addMonthsClamped counts in local months. Months start at 0, so
  // day(7, 31) is 31 August.
  const day = (month: number, date: number) => new Date(2027, month, date, 9, 30).toISOString();
  expect(addMonthsClamped(day(7, 31), 6)).toBe(new Date(2028, 1, 29, 9, 30).toISOString());
  expect(addMonthsClamped(day(2, 31), -1)).toBe(day(1, 28));
});

// The limit is 23 hours 55 minutes: 12:05 the day before just reaches it, 12:06 misses it by a
// minute.
test.each([
  ['2027-05-19T12:05:00.000Z', true],
  ['2027-05-19T12:06:00.000Z', false],
  ['never', true],
  [null, true],
])('a sweep last run at %s is due: %s', (last, due) => {
  expect(isReminderSweepDue(last, now)).toBe(due);
});
