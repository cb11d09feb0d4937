import { expect, test } from 'vitest';
import { estimateTotals } from '@/rules';
import {
  appendLines,
  chargedLines,
  EMPTY_LINE_ITEM,
  hasUnclearLine,
  lineFromCatalogue,
  nextTax,
  toAmount,
  toEditableItems,
  toSubmittableItems,
  withoutOldRates,
} from './line-items';

const STANDARD = { id: 'standard', name: 'Standard 20%', rate: 0.2, isDefault: true };
const REDUCED = { id: 'reduced', name: 'Reduced 5%', rate: 0.05, isDefault: false };
const TAX = { registered: true, rates: [REDUCED, STANDARD] };
const typed = (unitPrice: string, quantity = '1') => ({
  ...EMPTY_LINE_ITEM,
  description: 'Boiler',
  quantity,
  unitPrice,
});

test.each([
  ['10,5', 10.5],
  [' 3 ', 3],
  ['', 0],
  ['−5', -5],
  ['1.234,5', 0],
  ['boiler', 0],
])('%s is read as %d', (text, amount) => expect(toAmount(text)).toBe(amount));

test('a price or quantity that could be a thousand or one is marked, and a screw at 0.035 is not', () => {
  const unclear = [typed('1,250'), typed('1.250,00'), typed('12', '1.000'), typed('boiler')];
  expect(unclear.map((line) => hasUnclearLine([line]))).toEqual([true, true, true, true]);
  // What the app fills in can always be read back.
  const filled = toEditableItems([
    { description: 'Pipe', quantity: 1.125, unitPrice: 12.345, taxable: true },
  ]);
  expect(hasUnclearLine([typed('0.035'), typed(''), ...filled])).toBe(false);
  expect(toSubmittableItems(filled)).toMatchObject([{ quantity: 1.125, unitPrice: 12.345 }]);
});

test('typed lines are charged at the usual rate, and at none where the document or the business charges no tax', () => {
  const lines = [typed('10,5', '2'), { ...typed('100'), description: ' ' }];
  const totals = (...how: Parameters<typeof chargedLines>) => estimateTotals(chargedLines(...how), 5);
  expect(totals(lines, TAX, 'standard')).toEqual({ subtotalCents: 2100, taxCents: 320, totalCents: 1920 });
  expect(totals(lines, TAX, 'reverse_charge').totalCents).toBe(1600);
  expect(totals(lines, { ...TAX, registered: false }, 'standard').totalCents).toBe(1600);
  expect(chargedLines(lines, TAX, 'exempt')).toMatchObject([{ taxRate: 0 }]);
});

test('old lines in a new document keep the kind of their tax at its height of today', () => {
  const line = { description: 'Boiler', quantity: 1, unitPrice: 100, taxable: true, taxRate: 0.175 };
  const old = [
    { ...line, taxRateId: 'reduced' },
    { ...line, taxRateId: 'gone' },
    { ...line, taxable: false },
  ];
  const rates = chargedLines(toEditableItems(withoutOldRates(old)), TAX, 'standard').map(
    ({ taxRate }) => taxRate,
  );
  expect(rates.slice(0, 2)).toEqual([0.05, 0.2]);
});

test("a customer's choices pass through the editor unharmed", () => {
  const choice = { description: 'A', quantity: 1, unitPrice: 1, taxable: true, optionGroup: 'Boiler' };
  const extra = { description: 'B', quantity: 1, unitPrice: 2, taxable: false, optional: true, id: 'x' };
  const sent = JSON.parse(JSON.stringify(toSubmittableItems(toEditableItems([choice, extra]))));
  const { id: _, ...kept } = extra;
  expect(sent).toEqual([choice, kept]);
});

test('taps on the tax of a line lead through all rates and back', () => {
  let line = typed('1');
  const seen = [0, 1, 2].map(() => {
    line = { ...line, ...nextTax(line, [STANDARD, REDUCED]) };
    return line.taxable && line.taxRateId;
  });
  expect(seen).toEqual(['reduced', false, 'standard']);
});

test('a bundle takes the place of a blank line, without the noise of its sum', () => {
  const bundle = { kind: 'bundle', id: 'b', name: 'Kit', unitPrice: 3 * 1.1, taxRateId: null } as const;
  const lines = appendLines([EMPTY_LINE_ITEM, typed('1')], [lineFromCatalogue(bundle, TAX.rates)]);
  expect(lines.map(({ description, unitPrice }) => [description, unitPrice])).toEqual([
    ['Boiler', '1'],
    ['Kit', '3.3'],
  ]);
  expect(lines[1]).toMatchObject({ bundleId: 'b', taxRateId: 'standard' });
});
