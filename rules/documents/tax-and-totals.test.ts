import { expect, test } from 'vitest';
import {
  calculateLineItemTotals,
  type InvoiceAmounts,
  invoiceTotals,
  invoiceTotalsToFreeze,
  legacyLineItemTotals,
  type PricedLine,
} from './tax-and-totals';

const line = (quantity: number, unitPrice: number, more: Partial<PricedLine> = {}): PricedLine => ({
  quantity,
  unitPrice,
  taxable: true,
  ...more,
});
const totals = (subtotalCents: number, taxCents: number, totalCents: number) => ({
  subtotalCents,
  taxCents,
  totalCents,
});

test.each([
  ['half a cent written in binary', [line(1, 1.005)], 0, 0.2, totals(101, 20, 121)],
  ['tax rounded once', [line(1, 0.1), line(1, 0.1), line(1, 0.1)], 0, 0.175, totals(30, 5, 35)],
  ['halves of a minus amount', [line(1, -0.025)], 0, 0, totals(-3, 0, -3)],
  ['discount shared', [line(1, 19.99), line(2, 5, { taxable: false })], 2.5, 0.2, totals(2999, 366, 3115)],
  ["the line's own rate", [line(1, 10, { taxRate: 0.2 })], 1, 0, totals(1000, 180, 1080)],
  ['a rate of 0 is a rate', [line(1, 10, { taxRate: 0 })], 0, 0.2, totals(1000, 0, 1000)],
  ['discount above the price', [line(1, 10)], 15, 0.2, totals(1000, 0, 0)],
  ['a credit is not discounted', [line(1, -10)], 5, 0, totals(-1000, 0, -1000)],
  ['no lines', [], 5, 0.2, totals(0, 0, 0)],
])('cent rule: %s', (_case, lines, discount, rate, expected) => {
  expect(calculateLineItemTotals(lines, discount, rate)).toEqual(expected);
});

test.each([
  ['each figure rounded by itself', [line(1, 1.005)], 0, 0.2, totals(100, 20, 121)],
  ['a credit swallows its discount', [line(1, -10)], 5, 0.2, totals(-1000, 0, 0)],
])('old rule: %s', (_case, lines, discount, rate, expected) => {
  expect(legacyLineItemTotals(lines, discount, rate)).toEqual(expected);
});

const invoice: InvoiceAmounts = {
  status: 'draft',
  line_items: [line(1, 1.005)],
  discount: null,
  tax_rate: '0.2',
  tax_treatment: null,
  subtotal_cents: null,
  tax_cents: null,
  total_cents: null,
};

test.each([
  ['a draft by the cent rule', {}, totals(101, 20, 121)],
  ['an old one as it was sent', { status: 'sent' }, totals(100, 20, 121)],
  ['stored totals, even on a draft', { subtotal_cents: 1, tax_cents: 0, total_cents: 2 }, totals(1, 0, 2)],
  [
    'no tax when zero-rated, whatever its lines say',
    { tax_treatment: 'zero', line_items: [line(1, 10, { taxRate: 0.2 })], discount: '1.50' },
    totals(1000, 0, 850),
  ],
])('invoice: %s', (_case, change, expected) => {
  expect(invoiceTotals({ ...invoice, ...change })).toEqual(expected);
});

test('issuing freezes the cent rule, whatever is stored', () => {
  const issued = { ...invoice, status: 'sent', subtotal_cents: 1, tax_cents: 1, total_cents: 1 };
  expect(invoiceTotalsToFreeze(issued)).toEqual({ subtotal_cents: 101, tax_cents: 20, total_cents: 121 });
});
