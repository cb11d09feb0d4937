import { expect, test } from 'vitest';
import { applyMarkup } from './markup';
import { countSellPriceChanges, matchPriceList, type StockedItem } from './price-list';

test.each([
  [undefined, 20, 12.345],
  ['percent', null, 12.345],
  ['percent', 20, 14.81],
  ['percent', -100, 0],
  ['flat', 2.5, 14.85],
])('a cost of 12.345 with the markup %s %s sells at %d', (type, value, price) => {
  expect(applyMarkup(12.345, type, value)).toBe(price);
});

const item = (
  id: string,
  sku: string | null,
  cost: number,
  more: Partial<StockedItem> = {},
): StockedItem => ({
  itemType: 'material',
  id,
  sku,
  name: `Item ${id}`,
  cost,
  sell: 20,
  ...more,
});

test('a price list is sorted into what it would change and what it would not', () => {
  const match = matchPriceList(
    [
      { line: 2, sku: ' AB-1', cost: 5 },
      { line: 3, sku: 'ab-1', cost: 6 },
      { line: 4, sku: 'Pipe', cost: 10.006 },
      { line: 5, sku: 'same', cost: 10.004 },
      { line: 6, sku: ' New-9 ', cost: 1 },
      { line: 7, sku: ' ', cost: 1 },
      { line: 8, sku: '', cost: 1 },
      { line: 9, sku: 'pipe-2', cost: null },
      { line: 10, sku: 'pipe-3', cost: -1 },
    ],
    [
      item('a', 'pipe ', 10, { markupType: 'percent', markupValue: 50 }),
      item('b', 'PIPE', 10.01),
      item('c', 'PIPE', 9, { markupType: 'percent', markupValue: null }),
      item('d', 'same', 10),
      item('e', 'ab-1', 1),
      item('f', null, 1),
    ],
  );
  const change = { itemType: 'material', newCost: 10.01, oldSell: 20 };
  expect(match).toEqual({
    changes: [
      {
        ...change,
        id: 'a',
        sku: 'pipe ',
        name: 'Item a',
        oldCost: 10,
        newSell: 15.02,
        sellFollowsCost: true,
      },
      { ...change, id: 'c', sku: 'PIPE', name: 'Item c', oldCost: 9, newSell: 20, sellFollowsCost: false },
    ],
    unchanged: [
      { sku: 'PIPE', name: 'Item b' },
      { sku: 'same', name: 'Item d' },
    ],
    unmatched: [{ line: 6, sku: 'New-9' }],
    problems: [
      { line: 7, message: { key: 'errors.priceList.noSku' } },
      { line: 8, message: { key: 'errors.priceList.noSku' } },
      { line: 9, message: { key: 'errors.priceList.noPrice' } },
      { line: 10, message: { key: 'errors.priceList.negativePrice' } },
    ],
    duplicateSkus: ['ab-1'],
  });
  expect(countSellPriceChanges(match)).toBe(1);
});
