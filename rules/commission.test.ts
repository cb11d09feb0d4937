/*
 * Checks how commission is worked out, split among sharers and summed per member, and what labour
 * on a job costs.
 */
import { expect, test } from 'vitest';
import {
  type CommissionRule,
  calculateCommission,
  type JobFigures,
  jobLabourCostCents,
  summariseCommission,
} from './commission';

/**
 * At 10 % the default 1001 collected cents give 100.1, rounded to 100; three sharers get 34, 33
 * and 33. The costs exceed the invoiced sum, so the profit of -2000 counts as a base of 0.
 */
const job = (teamMemberIds: string[], more: Partial<JobFigures> = {}): JobFigures => ({
  jobId: 'job-1',
  jobTitle: 'Boiler swap',
  teamMemberIds,
  collectedCents: 1001,
  invoicedCents: 5000,
  costCents: 7000,
  ...more,
});
const rule = (teamMemberId: string, percent = 10, basis: CommissionRule['basis'] = 'collected') => ({
  teamMemberId,
  basis,
  percent,
});

test.each([
  [
    'odd cents go to the first',
    job(['a', 'b', 'c']),
    [rule('a'), rule('b'), rule('c')],
    { a: 34, b: 33, c: 33 },
  ],
  ['a sharer on 0 % still counts', job(['a', 'b']), [rule('a'), rule('b', 0)], { a: 50 }],
  ['nobody on commission', job(['a']), [], {}],
  ['no profit, no commission', job(['a']), [rule('a', 10, 'job_profit')], {}],
  ['more refunded than paid', job(['a'], { collectedCents: -200 }), [rule('a')], {}],
  [
    'a single cent',
    job(['a', 'b', 'c'], { collectedCents: 10 }),
    [rule('a'), rule('b'), rule('c')],
    { a: 1 },
  ],
])('commission: %s', (_case, figures, rules, amounts) => {
  // Members whose share is 0 have no line, which is why they are absent from the expected amounts.
  const lines = calculateCommission([figures], rules);
  expect(Object.fromEntries(lines.map((line) => [line.teamMemberId, line.amountCents]))).toEqual(amounts);
});

test('one sum per member, the highest first', () => {
  // The second member's job lies between the first one's two, so the sums must group by member and
  // not by neighbouring lines.
  const jobs = [
    job(['a'], { collectedCents: 3000 }),
    job(['b'], { collectedCents: 5000 }),
    job(['a'], { collectedCents: 4000 }),
  ];
  expect(summariseCommission(calculateCommission(jobs, [rule('a'), rule('b')]))).toEqual([
    { ...rule('a'), jobCount: 2, baseCents: 7000, amountCents: 700 },
    { ...rule('b'), jobCount: 1, baseCents: 5000, amountCents: 500 },
  ]);
});

// Half an hour at 3001 cents is 1500.5, rounded up to 1501. Without hours a missing rate does not
// matter; with hours it marks the cost as unknown.
test.each([
  [
    { hours: 0.5, payType: 'hourly', hourlyRateCents: 3001 },
    { cents: 1501, uncosted: false },
  ],
  [
    { hours: 0, payType: 'hourly', hourlyRateCents: null },
    { cents: 0, uncosted: false },
  ],
  [
    { hours: 1, payType: 'hourly', hourlyRateCents: null },
    { cents: 0, uncosted: true },
  ],
  [
    { hours: 1, payType: 'salary', hourlyRateCents: 3001 },
    { cents: 0, uncosted: true },
  ],
  [
    { hours: 1, payType: 'unpaid', hourlyRateCents: 3001 },
    { cents: 0, uncosted: false },
  ],
] as const)('the labour %j', (labour, cost) => {
  expect(jobLabourCostCents(labour)).toEqual(cost);
});
