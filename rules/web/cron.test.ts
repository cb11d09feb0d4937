/*
 * Covers which texts parse as cron, when the next run falls, whether one is due and how a schedule
 * reads in words. The instants are fixed and in UTC, so the results don't depend on when or where
 * the tests run.
 */
import { expect, test } from 'vitest';
import { cronMatches, describeCron, isCronDue, isValidCron, nextCronRun, parseCron } from './cron';

// Tabs, repeated blanks, a stepped range and 7 for Sunday are all accepted.
test.each([' 0\t9 1-31/2,5  * 7 ', '5/15 * * * *', '*/1 0-23 31 12 0'])('%j is an expression', (text) => {
  expect(isValidCron(text)).toBe(true);
});

test.each([
  '',
  '* * * *',
  '* * * * * *',
  '60 * * * *',
  '* 24 * * *',
  '* * 0 * *',
  '* * * 13 *',
  '* * * * 8',
  '*/0 * * * *',
  '10-5 * * * *',
  '1,,2 * * * *',
  '-5 * * * *',
  '/5 * * * *',
  '1/2/3 * * * *',
  '1.5 * * * *',
  '* * L * *',
  '* * * JAN *',
])('%j is none', (text) => {
  expect(isValidCron(text)).toBe(false);
});

test.each([
  ['* * * * *', '2024-03-01T10:00:30Z', '2024-03-01T10:01'],
  ['* * * * *', '2024-03-01T10:00:00Z', '2024-03-01T10:01'],
  ['5/15 8-9 * * *', '2024-03-01T08:50:00Z', '2024-03-01T09:05'],
  ['0 0 29 2 *', '2024-03-01T00:00:00Z', '2028-02-29T00:00'],
  ['0 0 30 2 *', '2024-03-01T00:00:00Z', null],
  // The first of the month or a Monday, whichever comes first.
  ['30 6 1 * 1', '2024-03-26T00:00:00Z', '2024-04-01T06:30'],
  ['30 6 1 * 1', '2024-04-25T00:00:00Z', '2024-04-29T06:30'],
  ['30 6 1 * 1', '2024-04-30T00:00:00Z', '2024-05-01T06:30'],
  ['0 0 * * 7', '2024-03-01T00:00:00Z', '2024-03-03T00:00'],
  ['0 0 */1 * 1', '2024-03-01T00:00:00Z', '2024-03-02T00:00'],
])('%s after %s runs at %s', (text, from, next) => {
  const run = nextCronRun(text, from);
  // A null passes through "&&" unchanged, so the row without a run compares null with null.
  expect(run).toBe(next && `${next}:00.000Z`);
  const schedule = parseCron(text);
  // Ties the search, which jumps ahead, to the plain check of a single instant.
  expect(run === null || (schedule !== null && cronMatches(schedule, run))).toBe(true);
});

// After 09:00:10 the next run is 10:00, which equals now and is therefore due.
test.each([
  ['0 * * * *', null, true],
  ['0 * * *', null, false],
  ['0 * * *', '2024-03-01T08:00:00Z', false],
  ['0 * * * *', '2024-03-01T09:00:10Z', true],
  ['0 * * * *', '2024-03-01T10:00:00Z', false],
])('%s that last ran at %s is due: %s', (text, last, due) => {
  expect(isCronDue(text, last, '2024-03-01T10:00:00Z')).toBe(due);
});

test.each([
  ['* * * * *', 'Every minute'],
  ['*/15 * * * *', 'Every 15 minutes'],
  ['*/1 * * * *', 'Every 1 minutes'],
  ['5 * * * *', 'Hourly at :05'],
  ['30 7 * * *', 'Daily at 07:30 UTC'],
  ['0 */2 * * *', 'Every 2 hours, at :00'],
  ['0 9 * * 7', 'Weekly on Sunday at 09:00 UTC'],
  ['0 9 11 * *', 'Monthly on the 11th at 09:00 UTC'],
  ['0 9 22 * *', 'Monthly on the 22nd at 09:00 UTC'],
  ['0 9 30 * *', 'Monthly on the 30th at 09:00 UTC'],
  [' 0 9 * * 1-5 ', '0 9 * * 1-5'],
  ['0 9 1 1 *', '0 9 1 1 *'],
  ['*/5 */2 * * *', '*/5 */2 * * *'],
  ['nightly', 'nightly'],
])('%j reads as %s', (text, words) => {
  expect(describeCron(text)).toBe(words);
});
