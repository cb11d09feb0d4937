/*
 * Checks that net and VAT add up to the gross, whichever of them is worked out first, and which
 * way the balance falls.
 */
import { expect, test } from 'vitest';
import { addVatToNet, splitChargedAmount, splitGrossVat, vatPosition } from './vat';

// 1000 / 1.2 gives 833 net, and the VAT is the remaining 167; adding 20% to 833 gives 166.6,
// rounded to 167, and so the same split. A missing, negative or unusable rate charges nothing.
test.each([
  ['taken out', splitGrossVat(12_000, 20), [10_000, 2000, 12_000]],
  ['taken out, rounded', splitGrossVat(1000, 20), [833, 167, 1000]],
  ['taken out at no rate', splitGrossVat(1000, Number.NaN), [1000, 0, 1000]],
  ['added', addVatToNet(833, 20), [833, 167, 1000]],
  ['added to a single cent', addVatToNet(1, 20), [1, 0, 1]],
  ['added at a negative rate', addVatToNet(100, -20), [100, 0, 100]],
  ['charged, included', splitChargedAmount(1200, 20, true), [1000, 200, 1200]],
  ['charged on top', splitChargedAmount(1200, 20, false), [1200, 240, 1440]],
  ['charged without a rate', splitChargedAmount(1200, null, true), [1200, 0, 1200]],
])('VAT %s', (_case, split, [netCents, vatCents, grossCents]) => {
  expect(split).toEqual({ netCents, vatCents, grossCents });
});

// The net amount stays positive; only the direction tells who owes it.
test.each([
  [3000, 5000, 2000, 'reclaimable'],
  [5000, 3000, 2000, 'payable'],
  [3000, 3000, 0, 'nil'],
])('VAT of %i on sales and %i on purchases', (outputCents, inputCents, netCents, direction) => {
  expect(vatPosition({ outputCents, inputCents })).toEqual({ outputCents, inputCents, netCents, direction });
});
