import {
  applyStockTransfer,
  checkStockTransfer,
  roundQuantity,
  type StockLevel,
  type StockMove,
  type StockTransferProblem,
} from '@/rules';
import type { Sql } from '../database';

export type StockKind = 'material' | 'product';

/** Where stock lies that nobody says a place for. A business without such a location gets one. */
export async function defaultLocation(sql: Sql, businessId: string): Promise<string> {
  const [location] = await sql.query<{ id: string }>(
    `with made as (
       insert into warehouses (business_id, name, is_default) values ($1, 'Main store', true)
       on conflict (business_id) where is_default do nothing returning id
     )
     select id from made union all select id from warehouses where business_id = $1 and is_default`,
    [businessId],
  );
  if (!location) throw new Error('There is neither a default location nor a new one');
  return location.id;
}

/**
 * Puts so many of an item into the stock of a location, the default one when none is named, or takes them out
 * when the number is negative. Gives what is left there and in all.
 */
export async function changeStock(
  sql: Sql,
  kind: StockKind,
  itemId: string,
  change: number,
  locationId?: string,
) {
  const [item] = await sql.query<{ name: string; business_id: string }>(
    `select name, business_id from ${kind}s where id = $1`,
    [itemId],
  );
  if (!item) return undefined;
  const place = locationId ?? (await defaultLocation(sql, item.business_id));
  const [shelf] = await sql.query<{ left: number }>(
    `insert into ${kind}_stock_locations as shelf (business_id, warehouse_id, ${kind}_id, quantity_on_hand)
     values ($1, $2, $3, round($4::numeric, 6))
     on conflict (warehouse_id, ${kind}_id)
       do update set quantity_on_hand = shelf.quantity_on_hand + excluded.quantity_on_hand
     returning quantity_on_hand as left`,
    [item.business_id, place, itemId, change],
  );
  return { name: item.name, left: shelf?.left ?? 0, total: await sumUp(sql, kind, itemId) };
}

/** An item's own figure is the sum of what lies at its locations. */
async function sumUp(sql: Sql, kind: StockKind, itemId: string): Promise<number> {
  const [item] = await sql.query<{ total: number }>(
    `update ${kind}s set quantity_on_hand =
       (select coalesce(sum(quantity_on_hand), 0) from ${kind}_stock_locations where ${kind}_id = $1)
     where id = $1 returning quantity_on_hand as total`,
    [itemId],
  );
  return item?.total ?? 0;
}

interface StockChange extends StockMove {
  kind: StockKind;
  itemId: string;
}

/** Moves stock between two locations of a business; gives what stands in the way, and then nothing has moved. */
export async function moveStock(sql: Sql, move: StockChange): Promise<StockTransferProblem | null> {
  const { kind, itemId, fromWarehouseId, toWarehouseId } = move;
  const levels = await sql.query<StockLevel>(
    `select warehouse_id as "warehouseId", quantity_on_hand as "quantityOnHand"
     from ${kind}_stock_locations where ${kind}_id = $1`,
    [itemId],
  );
  const source = levels.find(({ warehouseId }) => warehouseId === fromWarehouseId);
  const problem = checkStockTransfer({ ...move, availableAtSource: source?.quantityOnHand ?? null });
  if (problem) return problem;

  const changed = applyStockTransfer(levels, move).filter(({ warehouseId }) =>
    [fromWarehouseId, toWarehouseId].includes(warehouseId),
  );
  for (const { warehouseId, quantityOnHand } of changed) {
    await sql.query(
      `insert into ${kind}_stock_locations (business_id, warehouse_id, ${kind}_id, quantity_on_hand)
       select business_id, id, $2, $3 from warehouses where id = $1
       on conflict (warehouse_id, ${kind}_id) do update set quantity_on_hand = excluded.quantity_on_hand`,
      [warehouseId, itemId, roundQuantity(quantityOnHand)],
    );
  }
  return null;
}

/** Takes a location away; what still lies there goes to the heir. */
export async function closeLocation(sql: Sql, locationId: string, heirId: string): Promise<void> {
  for (const kind of ['material', 'product'] as const) {
    const left = await sql.query<{ item_id: string; quantity_on_hand: number }>(
      `delete from ${kind}_stock_locations where warehouse_id = $1
       returning ${kind}_id as item_id, quantity_on_hand`,
      [locationId],
    );
    for (const shelf of left) await changeStock(sql, kind, shelf.item_id, shelf.quantity_on_hand, heirId);
  }
  await sql.query(`delete from warehouses where id = $1`, [locationId]);
}
