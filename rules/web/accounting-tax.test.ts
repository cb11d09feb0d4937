import { expect, test } from 'vitest';
import { accountingTaxSplit, compareTaxRates, rankTaxCodesByRate, type TaxRateInput } from './accounting-tax';

const line = (quantity: number, unitPrice: number, taxable = true, taxRate?: number) => ({
  quantity,
  unitPrice,
  taxable,
  taxRate,
});

test.each([
  [
    'the last line takes what is over',
    [line(1, 0.1), line(1, 0.1), line(1, 0.1)],
    0,
    0.175,
    [0.02, 0.02, 0.01],
    0.05,
  ],
  [
    'an untaxed last line takes nothing',
    [line(1, 0.1), line(1, 0.1), line(1, 5, false)],
    0,
    0.175,
    [0.02, 0.02, 0],
    0.04,
  ],
  ['the discount is shared', [line(1, 19.99), line(2, 5, false)], 2.5, 0.2, [3.66, 0], 3.66],
  ['a rate of 0 is a rate', [line(1, 100, true, 0), line(1, 100)], 0, 0.2, [0, 20], 20],
  ['nothing taxed', [line(1, 10, false)], 0, 0.2, [0], 0],
])('tax per line: %s', (_case, lines, discount, rate, perLine, totalTax) => {
  expect(accountingTaxSplit(lines, discount, rate)).toEqual({ perLine, totalTax, discount });
});

const mapped = (ratePercent: number | null) => ({ mappedCode: { ratePercent } });

test.each<[Partial<TaxRateInput>, string, boolean, number | null]>([
  [{ ourRatePercent: undefined, usingSalesTax: false }, 'no_rate', false, null],
  [{ ...mapped(20), usingSalesTax: false }, 'sales_tax_off', true, null],
  [{ automated: true }, 'unmapped_automated', true, null],
  [{}, 'unmapped_manual', false, null],
  [mapped(null), 'unreadable', true, null],
  [{ ...mapped(20.004), automated: true }, 'aligned', false, 20.004],
  [mapped(20.01), 'mismatch', true, 20.01],
])('our 20 %% with %j: %s', (facts, status, totalsCanDiffer, theirRatePercent) => {
  const input = { ourRatePercent: 20, usingSalesTax: true, automated: false, ...facts };
  const { ourRatePercent } = input;
  expect(compareTaxRates(input)).toEqual({ status, ourRatePercent, theirRatePercent, totalsCanDiffer });
});

test('the code nearest to our rate is offered first', () => {
  const codes = [0, null, 20, null, 5].map((ratePercent, id) => ({ id, ratePercent }));
  expect(rankTaxCodesByRate(codes, 17.5).map(({ id }) => id)).toEqual([2, 4, 0, 1, 3]);
});
