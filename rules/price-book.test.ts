import { expect, test } from 'vitest';
import { buildPriceBook, materialSellPrice, sortPriceBook } from './price-book';

const stock = { sku: null, supplier_id: null };
const line = { quantity: 1, unitPrice: 0.333 };
const rows = buildPriceBook({
  products: [
    { ...stock, id: 'p1', name: 'Valve', cost_price: '4.5', unit_price: 7.5, supplier_id: 's1' },
    { ...stock, id: 'p2', name: 'Gift', cost_price: 4.5, unit_price: null, supplier_id: 'gone' },
  ],
  services: [
    { id: 's2', name: 'Zone check', category: 'Heating', default_price: 50 },
    { id: 's1', name: 'Annual service', category: null, default_price: 50 },
  ],
  bundles: [{ id: 'b1', name: 'Kit', customer_facing_description: 'All in', items: [line, line, line] }],
  suppliers: [{ id: 's1', name: 'Pipes & Co' }],
});

test('one list of everything that is sold', () => {
  expect(rows.map((row) => row.name)).toEqual(['Annual service', 'Gift', 'Kit', 'Valve', 'Zone check']);
  expect(rows.find((row) => row.id === 'p1')).toEqual({
    id: 'p1',
    type: 'product',
    name: 'Valve',
    subLabel: null,
    costCents: 450,
    priceCents: 750,
    marginCents: 300,
    marginPercent: 40,
    supplierName: 'Pipes & Co',
  });
  expect(rows.find((row) => row.id === 'p2')).toMatchObject({
    marginCents: -450,
    marginPercent: null,
    supplierName: null,
  });
  expect(rows.find((row) => row.id === 'b1')).toMatchObject({
    priceCents: 100,
    costCents: null,
    subLabel: 'All in',
  });
  expect(buildPriceBook({})).toEqual([]);
});

test('sorted by price and by margin, equal rows by name', () => {
  const ids = (sort: 'price' | 'margin') => sortPriceBook(rows, sort).map((row) => row.id);
  expect(ids('price')).toEqual(['s1', 's2', 'p1', 'b1', 'p2']);
  expect(ids('margin')).toEqual(['p1', 'p2', 's1', 'b1', 's2']);
});

test('a material without a retail price sells at its cost', () => {
  expect([materialSellPrice(0, '3.2'), materialSellPrice(5, 3.2), materialSellPrice(null, null)]).toEqual([
    3.2, 5, 0,
  ]);
});
