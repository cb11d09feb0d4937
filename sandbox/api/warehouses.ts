/*
 * Manages a business's stock locations, decides which vans load from which of them, and moves
 * stock between two. A van's stock is a row of the same warehouses table with vehicle_id set, and
 * its parent_warehouse_id names the base it loads from. Handlers look their rows up and write
 * inside one transaction, and the work on the stock itself is left to closeLocation and moveStock.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import type { StockTransferProblem } from '@/rules';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';
import { closeLocation, defaultLocation, moveStock } from './stock';

export const warehouseRoutes: Route[] = [
  ['POST', '/warehouses', 'warehouses:write', addWarehouse],
  ['PATCH', '/warehouses/:warehouseId', 'warehouses:write', changeWarehouse],
  ['DELETE', '/warehouses/:warehouseId', 'warehouses:write', removeWarehouse],
  ['POST', '/warehouses/:warehouseId/move', 'warehouses:write', moveFromWarehouse],
];

/**
 * vehicleIds is the full list of vans for the location, not a list of changes; an empty one leaves
 * it with no vans.
 */
const warehouseForm = z.object({ name: z.string().trim(), vehicleIds: z.array(z.uuid()) });

async function readWarehouse(call: MemberCall) {
  const form = await readBody(call, warehouseForm);
  if (form.name === '') throw badRequest('errors.warehouses.nameRequired');
  return form;
}

/** A business's first location is the default one. */
async function addWarehouse(call: MemberCall) {
  const { name, vehicleIds } = await readWarehouse(call);
  return call.db.transaction(async (sql) => {
    // The test is for a default location, not for any location: a business whose rows all lack the
    // flag still gets its default here.
    const [added] = await sql.query<{ id: string }>(
      `insert into warehouses (business_id, name, is_default)
       select $1, $2, not exists (select from warehouses where business_id = $1 and is_default) returning id`,
      [call.member.businessId, name],
    );
    if (added) await baseVans(call, sql, added.id, vehicleIds);
  });
}

async function changeWarehouse(call: MemberCall) {
  const { name, vehicleIds } = await readWarehouse(call);
  return call.db.transaction(async (sql) => {
    const { id } = await findRow(call, 'warehouses', call.id('warehouseId'), sql);
    await sql.query(`update warehouses set name = $2 where id = $1`, [id, name]);
    await baseVans(call, sql, id, vehicleIds);
  });
}

/** These vans load from the location and no others; one that has no stock of its own yet can have some now. */
async function baseVans({ member }: MemberCall, sql: Sql, locationId: string, vehicleIds: string[]) {
  // Counts on its caller's transaction: addWarehouse has already inserted its location when an
  // unknown vehicle is refused here.
  const vans = [member.businessId, vehicleIds];
  const known = await sql.query(`select from vehicles where business_id = $1 and id = any ($2)`, vans);
  // The set keeps a repeated id from looking like a missing vehicle: [a, a] finds one row and
  // needs one. [a, b] with b in another business finds one, needs two and is refused.
  if (known.length < new Set(vehicleIds).size) throw new Refusal(404, message('mobile.gone.vehicle'));
  // Must run before the update below, which can base a van just when it has a row here.
  await sql.query(
    `insert into warehouses (business_id, name, vehicle_id)
     select business_id, name, id from vehicles where business_id = $1 and id = any ($2)
       and not exists (select from warehouses where vehicle_id = vehicles.id)`,
    vans,
  );
  // A case without else yields null, which frees vans that are no longer listed. Say A has vans 1
  // and 2, B has van 3, and A is saved with 2 and 3: van 1 loses its base, 2 stays, 3 moves from B
  // to A. Vans based elsewhere and not listed are not touched.
  await sql.query(
    `update warehouses set parent_warehouse_id = case when vehicle_id = any ($2) then $3::uuid end
     where business_id = $1 and vehicle_id is not null
       and (vehicle_id = any ($2) or parent_warehouse_id = $3)`,
    [...vans, locationId],
  );
}

/** What still lies there goes to the default location, and so do the vans that were based there. */
async function removeWarehouse(call: MemberCall) {
  return call.db.transaction(async (sql) => {
    const location = await findRow(call, 'warehouses', call.id('warehouseId'), sql);
    // The default location has to stay, because it is where the contents of a removed one go.
    if (location.is_default) throw badRequest('errors.warehouses.cannotDeleteDefault');
    // The vans that were based there have no base of their own from now on.
    await closeLocation(sql, location.id, await defaultLocation(sql, call.member.businessId));
  });
}

const stockMove = z.object({
  itemType: z.enum(['material', 'product']),
  itemId: z.uuid(),
  toWarehouseId: z.uuid(),
  quantity: z.number(),
  /** What the member saw; what counts is what lies there now. */
  availableAtSource: z.number(),
  note: z.string().optional(),
});

/**
 * The satisfies clause makes a new StockTransferProblem a type error until it has a message here.
 */
const PROBLEMS = {
  quantity_not_positive: 'errors.mobileApi.quantityAboveZero',
  same_location: 'errors.warehouses.moveWhatAndWhere',
  no_stock_at_source: 'mobile.warehouse.notThatMuch',
  not_enough_stock: 'mobile.warehouse.notThatMuch',
} as const satisfies Record<StockTransferProblem, string>;

async function moveFromWarehouse(call: MemberCall) {
  const { itemType, itemId, toWarehouseId, quantity } = await readBody(call, stockMove);
  return call.db.transaction(async (sql) => {
    const from = await findRow(call, 'warehouses', call.id('warehouseId'), sql);
    const to = await findRow(call, 'warehouses', toWarehouseId, sql);
    // The table name is built from the item type, "material" giving "materials", so the enum
    // values must stay the singular of their tables.
    await findRow(call, `${itemType}s`, itemId, sql);
    const problem = await moveStock(sql, {
      kind: itemType,
      itemId,
      fromWarehouseId: from.id,
      toWarehouseId: to.id,
      quantity,
    });
    // moveStock hands a problem back as a value, so it has to be turned into a refusal here. A
    // quantity of 0 or less passes the schema and is among these problems.
    if (problem) throw new Refusal(409, message(PROBLEMS[problem]));
  });
}
