/*
 * Checks what an invoice earns, how a balance is set against one, and the referral link. Invoices
 * are in cents, rewards and balances in major units.
 */
import { expect, test } from 'vitest';
import { applyRewardToBalance, referralUrl, rewardForInvoice } from './referral-rewards';

// Ten percent of 12,345 cents is 1234.5, rounded up to 1235. Both 150 percent and a fixed 50 stop
// at the invoice's 30.00.
test.each([
  ['percent', 10, 12_345, 12.35],
  ['percent', 150, 3000, 30],
  ['fixed', 50, 3000, 30],
  ['fixed', 19.99, 3000, 19.99],
  ['fixed', 0, 3000, 0],
  ['percent', 10, -500, 0],
] as const)('a reward of "%s" %d on %i cents is %d', (type, value, invoiceCents, reward) => {
  expect(rewardForInvoice({ type, value }, invoiceCents)).toBe(reward);
});

test.each([
  [25, 1999, 19.99, 5.01],
  [25, 5000, 25, 0],
  [25, 0, 0, 25],
  [-3, 5000, 0, 0],
])('a balance of %d against %i cents', (balance, invoiceCents, applied, remaining) => {
  expect(applyRewardToBalance(balance, invoiceCents)).toEqual({ applied, remaining });
});

test('a referral link has one slash before its path', () => {
  expect(referralUrl('https://firm.example/', 'ANNA')).toBe('https://firm.example/refer/ANNA');
  expect(referralUrl('https://firm.example', 'ANNA')).toBe('https://firm.example/refer/ANNA');
});
