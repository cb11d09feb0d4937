/*
 * Pins the deposit's limits in cents.
 */
import { expect, test } from 'vitest';
import { type BookingDeposit, bookingDepositCents } from './booking-deposit';

// 10 % of 400 is 40, below the minimum of 50, so 0. The price caps a percentage but not a fixed
// amount: 25 stays 2500.
test.each<[BookingDeposit['type'], number, number | undefined, number]>([
  ['fixed', 0.49, undefined, 0],
  ['fixed', 0.5, undefined, 50],
  ['fixed', 25, 1000, 2500],
  ['percent', 10, 45_000, 4500],
  ['percent', 150, 1000, 1000],
  ['percent', 10, 400, 0],
  ['percent', 10, undefined, 0],
  ['percent', 0, 45_000, 0],
  ['none', 50, 45_000, 0],
])('a deposit of "%s" %d on a service of %s cents is %i cents', (type, value, price, cents) => {
  expect(bookingDepositCents({ type, value }, price)).toBe(cents);
});
