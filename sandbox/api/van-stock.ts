import { z } from 'zod';
import { message, translateNow } from '@/i18n';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';
import { moveStock, type StockKind } from './stock';

/** A member's list of what they take from one location to another: put aside, collected, then moved as one. */
export const vanStockRoutes: Route[] = [
  ['GET', '/van-stock', 'warehouses:read', readList],
  ['POST', '/van-stock/holds', 'warehouses:write', holdItem],
  ['PATCH', '/van-stock/holds', 'warehouses:write', tickItem],
  ['DELETE', '/van-stock/holds', 'warehouses:write', clearList],
  ['POST', '/van-stock/apply', 'warehouses:write', applyList],
];

const scopeOf = z.object({
  fromWarehouseId: z.uuid(),
  toWarehouseId: z.uuid(),
  search: z.string().optional(),
  limit: z.number().int().min(1).max(100),
  offset: z.number().int().min(0),
});
type Scope = z.infer<typeof scopeOf>;

async function readList(call: MemberCall) {
  const { query } = call;
  const scope = scopeOf.safeParse({
    fromWarehouseId: query.get('from'),
    toWarehouseId: query.get('to'),
    search: query.get('search') ?? undefined,
    limit: Number(query.get('limit') ?? 20),
    offset: Number(query.get('offset') ?? 0),
  });
  if (!scope.success) throw badRequest('errors.validation.checkTheForm');
  return call.db.transaction(async (sql) => {
    await refuseForeign(call, sql, scope.data);
    await sql.query(
      `update service.stock_holds set ends_at = now() + interval '2 hours'
       where ${OWN_LIST} and ends_at > now()`,
      listOf(call, scope.data),
    );
    return readPage(call, sql, scope.data);
  });
}

const OWN_LIST = 'team_member_id = $1 and from_id = $2 and to_id = $3';
const listOf = ({ member }: MemberCall, scope: Scope) => [
  member.id,
  scope.fromWarehouseId,
  scope.toWarehouseId,
];

async function refuseForeign(call: MemberCall, sql: Sql, scope: Scope) {
  await findRow(call, 'warehouses', scope.fromWarehouseId, sql);
  await findRow(call, 'warehouses', scope.toWarehouseId, sql);
}

/** What lies at the source, and what the member has on the list though it is gone from there. */
async function readPage(call: MemberCall, sql: Sql, scope: Scope) {
  const shelves = (['material', 'product'] as const).map(
    (kind) =>
      `select '${kind}' as item_type, item.id as item_id, name, sku, barcode,
         ${kind === 'material' ? 'unit' : 'null'} as unit, shelf.quantity_on_hand as on_hand,
         coalesce(there.quantity_on_hand, 0) as at_destination
       from ${kind}_stock_locations shelf join ${kind}s item on item.id = shelf.${kind}_id
       left join ${kind}_stock_locations there
         on there.${kind}_id = item.id and there.warehouse_id = $3
       where shelf.warehouse_id = $2`,
  );
  const [page] = await sql.query<{ rows: object[]; totalCount: number }>(
    `with held as (select * from service.stock_holds where from_id = $2 and ends_at > now()),
     found as (
       select item.item_type as "itemType", item.item_id as "itemId", name, sku, barcode, unit,
         on_hand as "onHandAtSource", at_destination as "atDestination",
         (
           select coalesce(sum(quantity), 0) from held
           where held.item_id = item.item_id and team_member_id <> $1
         ) as "heldByOthers",
         coalesce(own.quantity, 0) as "myQuantity", own.id as "myHoldId", coalesce(own.picked, false) as picked
       from (${shelves.join(' union all ')}) item
       left join held own on own.item_id = item.item_id and own.team_member_id = $1 and own.to_id = $3
       where (on_hand > 0 or own.id is not null)
         and position(lower($4) in lower(concat_ws(' ', name, sku, barcode))) > 0
     )
     select (select count(*)::int from found) as "totalCount", coalesce(json_agg(page), '[]') as rows
     from (select * from found order by name, "itemId" limit $5 offset $6) page`,
    [...listOf(call, scope), scope.search?.trim() ?? '', scope.limit, scope.offset],
  );
  return page ?? { rows: [], totalCount: 0 };
}

const hold = z.object({
  scope: scopeOf,
  itemType: z.enum(['material', 'product']),
  itemId: z.uuid(),
  quantity: z.number().min(0),
});

async function holdItem(call: MemberCall) {
  const { scope, itemType, itemId, quantity } = await readBody(call, hold);
  return call.db.transaction(async (sql) => {
    await refuseForeign(call, sql, scope);
    await findRow(call, `${itemType}s`, itemId, sql);
    const isFree = quantity <= (await freeFor(call, sql, scope, itemType, itemId));
    if (isFree || quantity === 0) {
      const item = [...listOf(call, scope), itemType, itemId];
      const isItem = `${OWN_LIST} and item_type = $4 and item_id = $5`;
      if (quantity === 0) await sql.query(`delete from service.stock_holds where ${isItem}`, item);
      else
        await sql.query(
          `insert into service.stock_holds (team_member_id, from_id, to_id, item_type, item_id, quantity)
           values ($1, $2, $3, $4, $5, $6)
           on conflict (team_member_id, from_id, to_id, item_type, item_id)
             do update set quantity = excluded.quantity, ends_at = excluded.ends_at`,
          [...item, quantity],
        );
    }
    return {
      page: await readPage(call, sql, scope),
      error: isFree || quantity === 0 ? undefined : translateNow('mobile.warehouse.notThatMuch'),
    };
  });
}

/** So many lie there that nobody else has put aside. */
async function freeFor({ member }: MemberCall, sql: Sql, scope: Scope, kind: StockKind, itemId: string) {
  const [shelf] = await sql.query<{ free: number }>(
    `select quantity_on_hand - (
       select coalesce(sum(quantity), 0) from service.stock_holds
       where from_id = $1 and item_type = $4 and item_id = $2 and team_member_id <> $3 and ends_at > now()
     ) as free
     from ${kind}_stock_locations where warehouse_id = $1 and ${kind}_id = $2`,
    [scope.fromWarehouseId, itemId, member.id, kind],
  );
  return shelf?.free ?? 0;
}

async function tickItem(call: MemberCall) {
  const { scope, holdId, picked } = await readBody(
    call,
    z.object({ scope: scopeOf, holdId: z.uuid(), picked: z.boolean() }),
  );
  return call.db.transaction(async (sql) => {
    const ticked = await sql.query(
      `update service.stock_holds set picked = $5 where ${OWN_LIST} and id = $4 and ends_at > now() returning id`,
      [...listOf(call, scope), holdId, picked],
    );
    if (ticked.length === 0) throw new Refusal(404, message('mobile.gone.catalogueItem'));
    return { page: await readPage(call, sql, scope) };
  });
}

async function clearList(call: MemberCall) {
  const { scope } = await readBody(call, z.object({ scope: scopeOf }));
  return call.db.transaction(async (sql) => {
    await refuseForeign(call, sql, scope);
    await sql.query(`delete from service.stock_holds where ${OWN_LIST}`, listOf(call, scope));
    return { page: await readPage(call, sql, scope) };
  });
}

/** Moves what was collected; what can't be moved stays on the list, and what wasn't collected leaves it. */
async function applyList(call: MemberCall) {
  const { scope } = await readBody(call, z.object({ scope: scopeOf, note: z.string().nullable() }));
  return call.db.transaction(async (sql) => {
    await refuseForeign(call, sql, scope);
    const holds = await sql.query<{ id: string; item_type: StockKind; item_id: string; quantity: number }>(
      `select id, item_type, item_id, quantity from service.stock_holds
       where ${OWN_LIST} and picked and ends_at > now()`,
      listOf(call, scope),
    );
    const problems: { holdId: string; problem: string }[] = [];
    for (const { id, item_type: kind, item_id: itemId, quantity } of holds) {
      const problem = await moveStock(sql, { ...scope, kind, itemId, quantity });
      if (problem) problems.push({ holdId: id, problem });
    }
    await sql.query(`delete from service.stock_holds where ${OWN_LIST} and id <> all ($4)`, [
      ...listOf(call, scope),
      problems.map(({ holdId }) => holdId),
    ]);
    return {
      page: await readPage(call, sql, scope),
      applied: { moved: holds.length - problems.length, problems },
    };
  });
}
