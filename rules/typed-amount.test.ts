/*
 * Checks how typed amounts and shares are read, and that stored quantities survive being written
 * out and read back.
 */
import { expect, test } from 'vitest';
import { amountText, readAmount, readShare, roundQuantity } from './typed-amount';

// The second column is the plain reading, the third the fine one, which takes more decimals.
// "1.250" is refused by both, but "0.035" only by the plain one.
test.each([
  ['12', 12, 12],
  [' 12,5 ', 12.5, 12.5],
  ['12.50', 12.5, 12.5],
  ['1250,', 1250, 1250],
  [',5', 0.5, 0.5],
  ['-3,20', -3.2, -3.2],
  ['-0', 0, 0],
  ['1,250', null, null],
  ['1.250', null, null],
  ['0,035', null, 0.035],
  ['0.035', null, 0.035],
  ['12.3456', null, 12.3456],
  ['1.2345678', null, null],
  ['1.250,00', null, null],
  ['1 250', null, null],
  ['', null, null],
  ['.', null, null],
  ['12 €', null, null],
  ['1e3', null, null],
  ['Infinity', null, null],
  ['0x10', null, null],
  ['9'.repeat(20), null, null],
])('"%s" reads as %s, finely as %s', (text, money, fine) => {
  expect([readAmount(text), readAmount(text, { fine: true })]).toEqual([money, fine]);
});

test('a share lies between none and all of a hundred', () => {
  const typed = ['12,5', '33.333', '', '100', '101', '-1', 'ten'];
  // An empty share reads as 0, unlike an empty amount.
  expect(typed.map(readShare)).toEqual([12.5, 33.333, 0, 100, null, null, null]);
});

test('a stored quantity is read again as it was', () => {
  // Three decimals, as in 1.125, are the delicate case, since a typed "1.250" is refused.
  for (const quantity of [0, 0.035, 1.125, -1.125, 12.5, 250.001, 1250.5, 0.000001]) {
    expect(readAmount(amountText(quantity), { fine: true })).toBe(quantity);
  }
});

test('a sum of quantities is rounded to what was added', () => {
  expect(roundQuantity(0.1 + 0.2)).toBe(0.3);
  // The sum comes to a tiny negative number, which must not round to −0.
  expect(Object.is(roundQuantity(0.3 - 0.1 - 0.2), 0)).toBe(true);
});
