/*
 * Turns the catalogue into stock rows: two item tables and two tables of what lies where. An inner
 * function spreads each item over the main store, the lock-up and the vans, and the item and
 * location rows are both cut from that one result, so their quantities agree.
 */
import { makeDice } from '../seeded';
import type { Rows } from '../store';
import { id, inBusiness, STANDARD_TAX } from './business';
import { MATERIALS, PRODUCTS, type StockItem } from './catalogue';
import { lockUp, mainStore, vanStore } from './fleet';
import { ENGINEERS } from './team';

const METRES = ['pipe15', 'pipe22'];

/** The catalogue's things with what lies where; an item's own figure is the sum of its places. */
export function makeStock(): Rows {
  // One dice serves materials first and products after, and is thrown only for items that vans
  // carry. An added item or engineer shifts the draws that follow.
  const dice = makeDice('stock');

  const shelve = (items: Record<string, StockItem>, firstCode: number) =>
    Object.entries(items).map(([key, [name, sku, cost, price, from, store, van]], place) => {
      // With 24 in the store the lock-up gets 6, with 20 none. A van figure of 1 and a draw of -2
      // is held at 0, and empty shelves get no location row.
      const shelves = [
        { warehouse_id: mainStore, quantity_on_hand: store },
        { warehouse_id: lockUp, quantity_on_hand: store > 20 ? Math.round(store / 4) : 0 },
        ...ENGINEERS.map((engineer) => ({
          warehouse_id: vanStore(engineer),
          quantity_on_hand: van === 0 ? 0 : Math.max(0, van + dice.between(-2, 2)),
        })),
      ].filter((shelf) => shelf.quantity_on_hand > 0);
      const item = {
        ...inBusiness,
        name,
        sku,
        supplier_id: id('supplier', from),
        quantity_on_hand: shelves.reduce((sum, shelf) => sum + shelf.quantity_on_hand, 0),
        // Codes that begin with a 2 are a shop's own, so no real packet carries one of these.
        barcode: `2000000${firstCode + place}`,
        reorder_point: cost < 30 ? 10 : 3,
        tax_rate_id: STANDARD_TAX.taxRateId,
        is_active: true,
      };
      // Cost and price stay outside the item because the two tables name those columns
      // differently.
      return { key, cost, price, shelves, item };
    });
  // Separate starting codes keep the barcodes apart: materials begin at 2000000100000, products at
  // 2000000200000.
  const materials = shelve(MATERIALS, 100_000);
  const products = shelve(PRODUCTS, 200_000);

  return {
    materials: materials.map(({ key, cost, price, item }) => ({
      id: id('material', key),
      ...item,
      unit_cost: cost,
      retail_price: price,
      unit: METRES.includes(key) ? 'm' : 'pcs',
    })),
    products: products.map(({ key, cost, price, item }) => ({
      id: id('product', key),
      ...item,
      cost_price: cost,
      unit_price: price,
    })),
    material_stock_locations: materials.flatMap(({ key, shelves }) =>
      shelves.map((shelf) => ({ ...inBusiness, material_id: id('material', key), ...shelf })),
    ),
    product_stock_locations: products.flatMap(({ key, shelves }) =>
      shelves.map((shelf) => ({ ...inBusiness, product_id: id('product', key), ...shelf })),
    ),
  };
}
