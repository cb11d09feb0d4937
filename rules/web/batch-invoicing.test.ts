/*
 * Sends the same four jobs through both groupings and compares the invoices and their summary.
 */
import { expect, test } from 'vitest';
import { groupJobsForInvoicing, summariseBatch } from './batch-invoicing';

/**
 * Each extra argument becomes one line item; with none, the job has nothing to bill.
 */
const job = (id: string, customerId: string, number: number | null, ...descriptions: string[]) => ({
  id,
  customerId,
  number,
  title: `Job ${id}`,
  lineItems: descriptions.map((description) => ({ description, quantity: 1, unitPrice: 10, taxable: true })),
});

/**
 * Ann's two jobs stand apart to show that grouping doesn't need neighbours. Bob's has no lines and
 * is skipped. Cid has a single job, so his invoice is the same either way.
 */
const jobs = [
  job('A', 'ann', 1042, 'Labour', 'Valve'),
  job('B', 'bob', 1043),
  job('C', 'cid', 1044, 'Labour'),
  job('D', 'ann', null, 'Call-out'),
];

test.each([
  [
    'per-customer',
    [
      ['ann', null, ['A', 'D'], ['#1042 Job A — Labour', '#1042 Job A — Valve', 'Job D — Call-out']],
      ['cid', 'C', ['C'], ['Labour']],
    ],
    { invoiceCount: 2, jobCount: 3, skippedCount: 1 },
  ],
  [
    'per-job',
    [
      ['ann', 'A', ['A'], ['Labour', 'Valve']],
      ['cid', 'C', ['C'], ['Labour']],
      ['ann', 'D', ['D'], ['Call-out']],
    ],
    { invoiceCount: 3, jobCount: 3, skippedCount: 1 },
  ],
] as const)('invoices %s', (grouping, invoices, summary) => {
  const made = groupJobsForInvoicing(jobs, grouping);
  expect(
    made.map(({ customerId, jobId, jobIds, lineItems }) => [
      customerId,
      jobId,
      jobIds,
      lineItems.map((line) => line.description),
    ]),
  ).toEqual(invoices);
  expect(summariseBatch(jobs, grouping)).toEqual(summary);
});
