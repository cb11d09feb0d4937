import { expect, test } from 'vitest';
import type { MoneyDocument } from '@/features/sales/documents/documents';
import { datedIn, summarise } from './summary';

const ZONE = 'Europe/Berlin';
const TODAY = '2026-03-20';

const invoice = (change: Partial<MoneyDocument>): MoneyDocument => ({
  id: '',
  kind: 'invoice',
  number: 1,
  status: 'sent',
  customerName: 'Grace Holloway',
  totalCents: 10_000,
  paidCents: 0,
  outstandingCents: 10_000,
  dueAt: null,
  createdAt: '2026-03-10T12:00:00Z',
  ...change,
});
const paid = { status: 'paid', paidCents: 10_000, outstandingCents: 0 };
const summaryOf = (invoices: MoneyDocument[], estimates: MoneyDocument[] = []) =>
  summarise(datedIn(ZONE, invoices), datedIn(ZONE, estimates), TODAY);

test('a month begins and ends on the clocks of the business', () => {
  const invoices = [
    invoice({ ...paid, createdAt: '2026-02-28T23:30:00Z' }),
    invoice({ ...paid, createdAt: '2026-02-28T22:30:00Z' }),
    invoice({ ...paid, createdAt: '2026-01-31T23:30:00Z' }),
    invoice({ ...paid, createdAt: '2026-01-31T22:30:00Z' }),
  ];
  expect(summaryOf(invoices)).toMatchObject({ collectedThisMonth: 10_000, collectedLastMonth: 20_000 });
});

test('drafts and void invoices count as invoiced, not as owed; collected is what was paid, also too much', () => {
  const invoices = [
    invoice({ status: 'draft' }),
    invoice({ status: 'void', outstandingCents: 0 }),
    invoice({ status: 'void', paidCents: 2500, outstandingCents: 0 }),
    invoice({ status: 'partial', paidCents: 4000, outstandingCents: 6000 }),
    invoice({ status: 'paid', paidCents: 11_000, outstandingCents: 0 }),
  ];
  expect(summaryOf(invoices)).toMatchObject({
    invoicedThisMonth: 50_000,
    invoicesThisMonth: 5,
    collectedThisMonth: 17_500,
    outstanding: 6000,
    topDebtors: [{ name: 'Grace Holloway', cents: 6000 }],
  });
});

test('what is overdue counts from its earliest due day, never from one ahead', () => {
  const overdue = (dueAt: string | null) => invoice({ status: 'overdue', dueAt });
  const dueOn = (...days: (string | null)[]) => summaryOf(days.map(overdue)).oldestOverdueDays;
  expect(dueOn('2026-03-18T23:30:00Z', null, '2026-03-19T12:00:00Z')).toBe(1);
  expect(dueOn('2026-04-01T12:00:00Z')).toBe(0);
  expect(dueOn(null)).toBeNull();
  const settled = invoice({ status: 'overdue', outstandingCents: 0, dueAt: '2026-01-01T12:00:00Z' });
  expect(summaryOf([settled])).toMatchObject({ overdueCount: 0, oldestOverdueDays: null });
});

test('what was paid in part is overdue after its day, as on the dashboard', () => {
  const partial = (dueAt: string) => invoice({ status: 'partial', outstandingCents: 6000, dueAt });
  const invoices = [partial('2026-03-18T22:59:59.999Z'), partial('2999-01-01T12:00:00Z')];
  expect(summaryOf(invoices)).toMatchObject({
    outstanding: 12_000,
    overdueCount: 1,
    overdueCents: 6000,
    oldestOverdueDays: 2,
  });
});

test('the five who owe the most are named, the newest invoice first among equals', () => {
  const owing = [1, 3, 3, 2, 5, 4, 1].map((cents, place) =>
    invoice({ customerName: `Customer ${place}`, outstandingCents: cents }),
  );
  expect(
    summaryOf(owing)
      .topDebtors.map(({ name }) => name.slice(-1))
      .join(''),
  ).toBe('45123');
});

test('an estimate is open at any age, and won or lost in the month in which it was made', () => {
  const before = '2026-02-10T12:00:00Z';
  const estimates = [
    { status: 'sent', createdAt: before },
    { status: 'approved', createdAt: before },
    { status: 'approved' },
    { status: 'declined' },
    { status: 'expired' },
  ].map(invoice);
  expect(summaryOf([], estimates)).toMatchObject({
    openEstimates: 1,
    approvedThisMonth: 1,
    approvedThisMonthCents: 10_000,
    decidedThisMonth: 2,
  });
});
