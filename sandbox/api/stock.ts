import type { Sql } from '../database';

export type StockKind = 'material' | 'product';

/**
 * Puts so many of an item into the stock, or takes them out when the number is negative, and gives what is
 * left. They lie at the business's default location; the item's own figure is the sum of all its locations.
 */
export async function changeStock(sql: Sql, kind: StockKind, itemId: string, change: number) {
  await sql.query(
    `insert into ${kind}_stock_locations as shelf (business_id, warehouse_id, ${kind}_id, quantity_on_hand)
     select warehouse.business_id, warehouse.id, item.id, $2
     from ${kind}s item join warehouses warehouse on warehouse.business_id = item.business_id and is_default
     where item.id = $1
     on conflict (warehouse_id, ${kind}_id)
       do update set quantity_on_hand = shelf.quantity_on_hand + excluded.quantity_on_hand`,
    [itemId, change],
  );
  const [item] = await sql.query<{ name: string; quantity_on_hand: number }>(
    `update ${kind}s set quantity_on_hand = coalesce(quantity_on_hand, 0) + $2 where id = $1
     returning name, quantity_on_hand`,
    [itemId, change],
  );
  return item;
}
