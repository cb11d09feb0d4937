/*
 * Checks the totals, the grouping and its order, and which values pass as a category.
 */
import { expect, test } from 'vitest';
import { parseExpenseCategory, summariseExpenses } from './expense-book';

test('VAT that cannot be reclaimed is a cost', () => {
  const summary = summariseExpenses([
    { category: 'travel', netCents: 2000, vatCents: 400, vatReclaimable: false },
    { category: 'software', netCents: 3000, vatCents: 600, vatReclaimable: true },
    { category: 'software', netCents: 2000, vatCents: 400, vatReclaimable: true },
    { category: 'gifts', netCents: 0, vatCents: 0, vatReclaimable: false },
  ]);
  expect(summary).toMatchObject({ count: 4, netCents: 7000, vatCents: 1400, reclaimableVatCents: 1000 });
  // Software's 600 + 400 of VAT comes back and travel's 400 does not: 7000 + 1400 - 1000 = 7400.
  expect(summary.costCents).toBe(7400);
  // Largest net amount first. No known category is called gifts, so its key stands in for the
  // label.
  expect(summary.byCategory.map(({ label, netCents, count }) => [label, netCents, count])).toEqual([
    ['Software', 5000, 2],
    ['Travel', 2000, 1],
    ['gifts', 0, 1],
  ]);
  expect(summary.byCategory[0]?.sharePercent).toBeCloseTo(71.4286, 4);
});

test.each([
  [' software ', 'software'],
  ['Software', null],
  [7, null],
])('the category %j', (value, category) => {
  expect(parseExpenseCategory(value)).toBe(category);
});
