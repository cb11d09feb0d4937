/*
 * Checks how clocked shifts are cut at local midnights into dated activities, and which entries
 * are skipped for what reason. Shifts are written in UTC and the expected dates in the zone of the
 * case, so the same shift can fall on one day or two.
 */
import { expect, test } from 'vitest';
import { buildPayrollActivities, payrollActivityHours, payrollSyncKey } from './payroll-hours';

const entry = (clock_in: string, clock_out: string | null, entry_type = 'work') => ({
  id: 'entry',
  team_member_id: 'member',
  entry_type,
  job_id: null,
  clock_in,
  clock_out,
});

/**
 * In London this passes midnight; in New York it runs from 17:00 to 21:30 on one day.
 */
const LATE_SHIFT = ['2024-01-10T22:00:00Z', '2024-01-11T02:30:00Z'] as const;

test.each([
  ['over midnight', 'Europe/London', LATE_SHIFT, ['2024-01-10 2:0', '2024-01-11 2:30']],
  ['in the evening', 'America/New_York', LATE_SHIFT, ['2024-01-10 4:30']],
  [
    'on a day of 25 hours',
    'Europe/London',
    ['2024-10-26T23:00:00Z', '2024-10-28T01:00:00Z'],
    ['2024-10-27 25:0', '2024-10-28 1:0'],
  ],
  [
    'over a midnight that the clocks skip',
    'America/Santiago',
    ['2024-09-08T02:00:00Z', '2024-09-08T06:00:00Z'],
    ['2024-09-07 2:0', '2024-09-08 2:0'],
  ],
  [
    'from the last hour before a skipped midnight',
    'America/Santiago',
    ['2024-09-08T03:30:00Z', '2024-09-08T04:30:00Z'],
    ['2024-09-07 0:30', '2024-09-08 0:30'],
  ],
  [
    'over a day that the calendar skips',
    'Pacific/Apia',
    ['2011-12-30T08:00:00Z', '2011-12-30T12:00:00Z'],
    ['2011-12-29 2:0', '2011-12-31 2:0'],
  ],
  ['for half a minute', 'UTC', ['2024-01-10T08:00:00Z', '2024-01-10T08:00:30Z'], ['2024-01-10 0:1']],
] as const)('a shift %s', (_case, zone, [clockIn, clockOut], days) => {
  // Santiago's clocks jump from midnight to 01:00 at 04:00Z, so 02:00Z to 06:00Z gives two hours
  // to each date. Apia goes from the 29th straight to the 31st at 10:00Z.
  const { activities } = buildPayrollActivities([entry(clockIn, clockOut)], zone);
  expect(activities.map(({ date, hours, minutes }) => `${date} ${hours}:${minutes}`)).toEqual(days);
  // Parts are counted after days without minutes are dropped, so the keys run from 0 without a
  // gap.
  expect(activities.map(payrollSyncKey)).toEqual(days.map((_day, part) => `entry:${part}`));
});

// The break test comes first, so a break that is still open is reported as a break. Twenty seconds
// round to 0 minutes and leave no day.
test.each([
  ['break', entry(LATE_SHIFT[0], null, 'break')],
  ['open', entry(LATE_SHIFT[0], null, 'travel')],
  ['empty', entry(LATE_SHIFT[0], LATE_SHIFT[0])],
  ['empty', entry(LATE_SHIFT[0], '2024-01-10T22:00:20Z')],
  ['empty', entry('soon', LATE_SHIFT[1])],
])('nothing is sent for: %s', (reason, skippedEntry) => {
  const skipped = [{ entryId: 'entry', teamMemberId: 'member', reason }];
  expect(buildPayrollActivities([skippedEntry], 'Europe/London')).toEqual({ activities: [], skipped });
});

test('minutes are parts of an hour', () => {
  expect(payrollActivityHours({ hours: 1, minutes: 30 })).toBe(1.5);
});
