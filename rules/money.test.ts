import { expect, test } from 'vitest';
import { formatCurrency, toCents } from './money';

test.each([
  [123456, 'EUR', undefined, '€1,234.56'],
  [-500, undefined, undefined, '-$5.00'],
  [123456, 'EUR', 'de', '1.234,56 €'],
  [1250, 'JPY', 'en', '¥13'],
])('%i cents in %s for %s read %s', (cents, currency, language, text) => {
  expect(formatCurrency(cents, currency, language).replace(/\s/g, ' ')).toBe(text);
});

test('half a cent goes up, and next to nothing is plain zero', () => {
  expect([0.125, -0.125, -0.001].map(toCents)).toEqual([13, -12, 0]);
});
