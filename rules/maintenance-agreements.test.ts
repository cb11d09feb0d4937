import { expect, test } from 'vitest';
import { addMonthsToIsoDate } from './day-keys';
import { daysBetween } from './days-between';
import {
  discountedPlanPriceCents,
  dueActions,
  initialSchedule,
  type MaintenanceAgreement,
  planInvoiceLine,
} from './maintenance-agreements';

test.each([
  ['2024-01-31', 1, '2024-02-29'],
  ['2023-01-31', 1, '2023-02-28'],
  ['2024-02-29', 12, '2025-02-28'],
  ['2024-02-29', 1, '2024-03-29'],
  ['2024-01-15', -1, '2023-12-15'],
  ['2024-01-15', 13, '2025-02-15'],
])('%s and %i months is %s', (day, months, moved) => {
  expect(addMonthsToIsoDate(day, months)).toBe(moved);
});

test('the first period is billed on the day the plan starts', () => {
  expect(initialSchedule({ startedOn: '2024-08-31', visitIntervalMonths: 6, termMonths: 12 })).toEqual({
    nextVisitOn: '2025-02-28',
    nextInvoiceOn: '2024-08-31',
    renewsOn: '2025-08-31',
  });
});

const today = '2024-05-01';
const agreement: MaintenanceAgreement = {
  status: 'active',
  nextVisitOn: null,
  visitIntervalMonths: 6,
  nextInvoiceOn: null,
  billingInterval: 'quarterly',
  renewsOn: '2025-01-01',
  autoRenew: true,
  termMonths: 12,
};

test.each<[string, Partial<MaintenanceAgreement>, string[]]>([
  ['a visit 45 days ahead', { nextVisitOn: '2024-06-15' }, ['visit_scheduled 2024-12-15']],
  ['a visit 46 days ahead', { nextVisitOn: '2024-06-16' }, []],
  ['an invoice of today', { nextInvoiceOn: today }, ['invoice_raised 2024-08-01']],
  ['an invoice of tomorrow', { nextInvoiceOn: '2024-05-02' }, []],
  ['a renewal in 30 days', { renewsOn: '2024-05-31' }, ['renewal_notice']],
  ['a renewal in 31 days', { renewsOn: '2024-06-01' }, []],
  ['a renewal today', { renewsOn: today }, ['renewed 2025-05-01']],
  ['dates that cannot be read', { renewsOn: 'someday', nextVisitOn: 'soon', nextInvoiceOn: '-' }, []],
  ['an ended plan', { status: 'cancelled', nextInvoiceOn: today, renewsOn: today }, []],
  [
    'a plan that lapses today bills nothing more and keeps its last visit',
    { autoRenew: false, renewsOn: today, nextInvoiceOn: today, nextVisitOn: today },
    ['visit_scheduled 2024-11-01', 'lapsed'],
  ],
  [
    'a plan that will lapse books no visit after its end, but bills what it owes',
    { autoRenew: false, renewsOn: '2024-05-20', nextInvoiceOn: '2024-04-30', nextVisitOn: '2024-05-21' },
    ['invoice_raised 2024-07-30', 'renewal_notice'],
  ],
])('due today: %s', (_case, change, expected) => {
  const actions = dueActions({ ...agreement, ...change }, today);
  expect(actions.map(({ type, advanceTo }) => [type, advanceTo].filter(Boolean).join(' '))).toEqual(expected);
});

test('a plan line names its period and costs its price', () => {
  const plan = { planName: 'Care', periodFrom: '2024-01-01', billingInterval: 'quarterly', priceCents: 1999 };
  expect(planInvoiceLine(plan)).toEqual({
    description: 'Care: 2024-01-01 to 2024-04-01',
    quantity: 1,
    unitPrice: 19.99,
    taxable: true,
  });
});

test('discounts stay between nothing and the whole price', () => {
  const prices = [15, 50, 120, -5].map((percent) => discountedPlanPriceCents(999, percent));
  expect(prices).toEqual([849, 500, 0, 999]);
});

test('days between two dates', () => {
  expect(daysBetween('2024-03-01', '2024-02-28')).toBe(-2);
  expect(daysBetween('soon', '2024-02-28')).toBeNaN();
});
