/*
 * Checks the insurance limits and the sum of agreed prices.
 */
import { expect, test } from 'vitest';
import { checkInsurance, subcontractCostCents } from './subcontractors';

// Day 30 still counts as expiring and day 0 as covered; a time after the date is cut off.
test.each([
  ['2024-05-31T18:00:00Z', 'expiring', 30],
  ['2024-06-01', 'valid', 31],
  ['2024-05-01', 'expiring', 0],
  ['2024-04-30', 'expired', -1],
  ['next year', 'unknown', null],
  [null, 'unknown', null],
])('cover until %s is %s', (expiresOn, status, daysRemaining) => {
  expect(checkInsurance(expiresOn, '2024-05-01')).toEqual({ status, daysRemaining });
});

test('each agreed price is rounded by itself', () => {
  const costs = [1.125, '0.99', 'a favour', null].map((agreedCost) => ({ agreedCost }));
  // 113 + 99 + 0 + 0 cents.
  expect(subcontractCostCents(costs)).toBe(212);
});
