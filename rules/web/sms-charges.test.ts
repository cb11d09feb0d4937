/*
 * Checks the sums behind text message prices, from a single message to a period's bill. Amounts
 * are in micros, 10,000 to the cent; margins are whole percentages of the selling price.
 */
import { expect, test } from 'vitest';
import {
  marginPercent,
  messageMoney,
  microsToCents,
  minimumSellMicros,
  netMarginPercent,
  paymentFeeMicros,
  periodBilling,
} from './sms-charges';

const fee = (percent: number, fixedMicros = 0) => ({ percent, fixedMicros });

// Worked through: a 5% fee on 40,000 is 2,000, and with the fixed 4,000 and the cost of 30,000 it
// leaves 4,000, or 10%. With a 3% fee, 971 / 0.97 is 1,001.03, which goes up to 1,002.
test.each([
  ['half a cent', microsToCents(5000), 1],
  ['less than half a cent', microsToCents(4999), 0],
  ['half a cent back', microsToCents(-5000), 0],
  ['a margin', marginPercent(40_000, 30_000), 25],
  ['a loss', marginPercent(30_000, 40_000), -33],
  ['a gift', marginPercent(0, 30_000), null],
  ['a fee', paymentFeeMicros(1_000_000, fee(1.5, 200_000)), 215_000],
  ['a fee with a negative fixed part', paymentFeeMicros(1_000_000, fee(1.5, -200_000)), 15_000],
  ['a fee on nothing', paymentFeeMicros(0, fee(1.5, 200_000)), 0],
  ['a margin after the fee', netMarginPercent(40_000, 30_000, fee(5, 4000)), 10],
  ['a price that just covers the cost', minimumSellMicros(970, fee(3)), 1000],
  ['a price rounded up', minimumSellMicros(971, fee(3)), 1002],
  ['a fee that eats everything', minimumSellMicros(970, fee(100)), Number.POSITIVE_INFINITY],
])('%s', (_case, result, expected) => {
  // toBe tells 0 from -0, so half a cent back must come out as plain 0.
  expect(result).toBe(expected);
});

test('a text costs at least one segment', () => {
  const price = { costMicros: 30_000, sellMicros: 40_000 };
  expect(messageMoney(0, price)).toEqual({ segments: 1, costMicros: 30_000, chargeMicros: 40_000 });
  // A broken count is cut and not rounded: 2.7 is charged as 2.
  expect(messageMoney(2.7, price)).toEqual({ segments: 2, costMicros: 60_000, chargeMicros: 80_000 });
});

// The minimum counts as applied only when it exceeds the use, not when they are equal; a negative
// one changes nothing.
test.each([
  [3_000_000, 5_000_000, 5_000_000, true],
  [5_000_000, 5_000_000, 5_000_000, false],
  [7_000_000, -1, 7_000_000, false],
])('a use of %i against a minimum of %i', (usage, minimum, payableMicros, floorApplied) => {
  expect(periodBilling(usage, minimum)).toMatchObject({ payableMicros, floorApplied });
});
