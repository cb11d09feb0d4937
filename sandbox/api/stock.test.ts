/*
 * Exercises stock through the API against one running sandbox: using it on jobs, moving it,
 * receiving orders, closing locations and holding it for a van. Each test calls setUp for a
 * business of its own, so figures do not leak from one test into another although the server and
 * database are shared. Most checks compare an item's total with what lies at each location, and
 * the two must agree.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { insertRow } from '../rows';
import { type Sandbox, startSandbox } from '../server';
import { apiOf, createBusiness, signIn } from '../testing';

let sandbox: Sandbox;
beforeAll(async () => {
  // Port 0 lets the system choose a free port, so the tests do not collide with a server that is
  // already running.
  sandbox = await startSandbox({ port: 0 });
});
afterAll(() => sandbox.close());

/** A store with ten valves and an empty van, which the owner drives. */
async function setUp() {
  // The second owner is there for the test in which two people compete for the same stock.
  const business = await createBusiness(sandbox, { members: [{ role: 'owner' }, { role: 'owner' }] });
  const inBusiness = { business_id: business.id };
  const [owner, mate] = business.members;
  // Assigning the van to the owner is what makes its stock the first to be used when the owner
  // books material on a job.
  const vehicle = await insertRow(sandbox.db, 'vehicles', {
    ...inBusiness,
    name: 'Van 1',
    assigned_team_member_id: owner.id,
  });
  const store = await insertRow(sandbox.db, 'warehouses', {
    ...inBusiness,
    name: 'Store',
    is_default: true,
  });
  const van = await insertRow(sandbox.db, 'warehouses', {
    ...inBusiness,
    name: 'Van 1',
    vehicle_id: vehicle.id,
  });
  const valve = await insertRow(sandbox.db, 'materials', { ...inBusiness, name: 'Valve', unit_cost: 9 });
  const send = await apiOf(sandbox, await signIn(sandbox, owner));
  // No location is named here, so the ten valves land in the default one, the store.
  await send('PATCH', `/catalogue/material/${valve.id}`, { stockDelta: 10 });

  // The claim of ten at the source is sent even when it is no longer true, so a refusal has to
  // come from the server's own figures.
  const move = (quantity: number, from = store.id, to = van.id) =>
    send('POST', `/warehouses/${from}/move`, {
      itemType: 'material',
      itemId: valve.id,
      toWarehouseId: to,
      quantity,
      availableAtSource: 10,
    });
  /** The item's own figure, and what lies in the store and in the van. */
  async function stock() {
    // The inner query gives one object keyed by location name, such as { Store: 3, 'Van 1': 7 }. A
    // location without a stock row for the valve is missing from it, which differs from one that
    // holds 0.
    const [found] = await sandbox.db.query<{ total: number; lying: Record<string, number> }>(
      `select quantity_on_hand as total, (
         select json_object_agg(name, shelf.quantity_on_hand)
         from material_stock_locations shelf join warehouses on warehouses.id = warehouse_id
         where material_id = $1
       ) as lying
       from materials where id = $1`,
      [valve.id],
    );
    return found;
  }
  return { business, inBusiness, owner, mate, vehicle, store, van, valve, send, move, stock };
}

test('a job uses up what its engineer has in the van, then what lies in the store, and gives it back there', async () => {
  const { business, valve, send, move, stock } = await setUp();
  // A fraction is moved on purpose: the figures must come out as 7.9 and 2.1 without rounding
  // residue.
  await move(2.1);
  const usage = `/jobs/${business.jobs[0].id}/usage`;
  const use = (quantity: number) => send('POST', usage, { itemId: `material:${valve.id}`, quantity });
  await use(2.1);
  expect(await stock()).toEqual({ total: 7.9, lying: { Store: 7.9, 'Van 1': 0 } });
  // The van is at 0 by now, so all 3 come from the store: 7.9 - 3 = 4.9.
  await use(3);
  expect(await stock()).toEqual({ total: 4.9, lying: { Store: 4.9, 'Van 1': 0 } });

  // There is something in the van again: what came from the store goes back to the store all the same.
  await move(1);
  const used = await sandbox.db.query<{ id: string }>(`select id from job_materials_used where job_id = $1`, [
    business.jobs[0].id,
  ]);
  // Undoing every usage gives 2.1 back to the van and 3 to the store. After the move of 1 they
  // held 1 and 3.9, so they end at 3.1 and 6.9, and the total is 10 again.
  for (const { id } of used) await send('DELETE', `${usage}/${id}?kind=material`);
  expect(await stock()).toEqual({ total: 10, lying: { Store: 6.9, 'Van 1': 3.1 } });
});

test('of two who move the same box at once only one does', async () => {
  const { move, stock } = await setUp();
  // Either move fits into the ten alone, but both would need 14. Sent together, they show whether
  // the check and the change hold up against each other.
  const answers = await Promise.all([move(7), move(7)]);
  // Which of the two wins is open, so the statuses are sorted before they are compared.
  expect(answers.map(({ status }) => status).sort()).toEqual([204, 409]);
  expect(answers.find(({ status }) => status === 409)?.body.key).toBe('mobile.warehouse.notThatMuch');
  expect(await stock()).toEqual({ total: 10, lying: { Store: 3, 'Van 1': 7 } });
});

test('an order is received once, whoever taps, and its goods lie where it said', async () => {
  const { inBusiness, owner, valve, van, send, stock } = await setUp();
  const supplier = await insertRow(sandbox.db, 'suppliers', { ...inBusiness, name: 'Copperline' });
  const line = { materialId: valve.id, description: 'Valve', quantity: 5, unitCost: 9 };
  const order = { supplierId: supplier.id, lineItems: [line], send: true };
  expect((await send('POST', '/purchase-orders', { ...order, lineItems: [] })).status).toBe(400);
  const none = { ...order, lineItems: [{ ...line, quantity: 0 }] };
  expect((await send('POST', '/purchase-orders', none)).body.key).toBe('errors.mobileApi.quantityAboveZero');

  // The supplier has no email address yet, so the order is created but stays unsent: the answer
  // carries an id as well as the error.
  const unsent = await send('POST', '/purchase-orders', order);
  expect(unsent.body.sendError).toMatch(/no email/);
  const draft = `/purchase-orders/${unsent.body.id}`;
  // An order that never went out cannot be received.
  expect((await send('PATCH', draft, { status: 'received' })).status).toBe(409);

  await sandbox.db.query(`update suppliers set email = 'orders@copperline.example' where id = $1`, [
    supplier.id,
  ]);
  // This line names no material, so receiving it must leave the stock figures alone.
  const extra = { description: 'Delivery', quantity: 1, unitCost: 0 };
  const sent = await send('POST', '/purchase-orders', {
    ...order,
    warehouseId: van.id,
    lineItems: [line, extra],
  });
  // The exact match also proves that there is no sendError this time.
  expect(sent.body).toEqual({ id: expect.any(String) });
  const path = `/purchase-orders/${sent.body.id}`;
  const answers = await Promise.all([1, 2].map(() => send('PATCH', path, { status: 'received' })));
  expect(answers.map(({ status }) => status).sort()).toEqual([204, 409]);
  // Five valves are added once, not twice, and in the van named by the order rather than in the
  // default store.
  expect(await stock()).toEqual({ total: 15, lying: { Store: 10, 'Van 1': 5 } });

  // The owner's role is swapped for one that may only edit purchase orders, while the session
  // stays the same. The two calls below show that this is too little to cancel an order but enough
  // to mark it as ordered.
  await sandbox.db.query(`update team_members set role = 'clerk' where id = $1`, [owner.id]);
  await insertRow(sandbox.db, 'business_roles', {
    ...inBusiness,
    key: 'clerk',
    name: 'Clerk',
    permissions: ['purchaseOrders:edit'],
  });
  expect((await send('PATCH', draft, { status: 'cancelled' })).status).toBe(403);
  expect((await send('PATCH', draft, { status: 'ordered' })).status).toBe(204);
});

test('a removed location leaves its stock and its vans to the default one, which stays', async () => {
  const { business, store, van, vehicle, send, move, stock } = await setUp();
  const spare = await insertRow(sandbox.db, 'vehicles', { business_id: business.id, name: 'Van 2' });
  // The spaces around the name must be trimmed. Van 2 is only a vehicle so far; naming it here
  // also gives it a location, as the list below shows.
  await send('POST', '/warehouses', { name: ' Lock-up ', vehicleIds: [vehicle.id, spare.id] });
  const locations = () =>
    sandbox.db.query<{ id: string; name: string; based: string | null }>(
      `select warehouses.id, warehouses.name, base.name as based
       from warehouses left join warehouses base on base.id = warehouses.parent_warehouse_id
       where warehouses.business_id = $1 order by warehouses.name`,
      [business.id],
    );
  // The order by name puts Lock-up first, then Store, Van 1 and Van 2.
  const [lockUp, ...others] = await locations();
  expect(lockUp).toMatchObject({ name: 'Lock-up', based: null });
  expect(others.map(({ name, based }) => [name, based])).toEqual([
    ['Store', null],
    ['Van 1', 'Lock-up'],
    ['Van 2', 'Lock-up'],
  ]);
  const path = `/warehouses/${lockUp?.id}`;
  // The list replaces the earlier one, so Van 1, which it leaves out, loses its base.
  await send('PATCH', path, { name: 'Lock-up', vehicleIds: [spare.id] });
  expect((await locations()).map(({ based }) => based)).toEqual([null, null, null, 'Lock-up']);

  await move(4, store.id, lockUp?.id);
  expect((await send('DELETE', `/warehouses/${store.id}`)).body.key).toBe(
    'errors.warehouses.cannotDeleteDefault',
  );
  expect((await send('DELETE', path)).status).toBe(204);
  // The 4 moved to the lock-up are back with the 6 in the store. The van has no entry because
  // nothing was ever put there.
  expect(await stock()).toEqual({ total: 10, lying: { Store: 10 } });
  expect((await locations()).map(({ based }) => based)).toEqual([null, null, null]);
  expect((await move(1, store.id, van.id)).status).toBe(204);
});

test('what one has put aside nobody else can take, and a business without a default location gets one', async () => {
  const { store, van, valve, mate, send } = await setUp();
  const asMate = await apiOf(sandbox, await signIn(sandbox, mate));
  const scope = { fromWarehouseId: store.id, toWarehouseId: van.id, limit: 20, offset: 0 };
  const hold = (quantity: number) => ({ scope, itemType: 'material', itemId: valve.id, quantity });
  const held = await send('POST', '/van-stock/holds', hold(8));
  // A hold moves nothing: all ten still count as on hand at the source, 8 of them marked as the
  // owner's.
  expect(held.body.page.rows).toMatchObject([{ onHandAtSource: 10, myQuantity: 8, atDestination: 0 }]);
  const refused = await asMate('POST', '/van-stock/holds', hold(3));
  // Only 2 of the ten are free, so 3 is too many. The refusal comes with status 200 and a fresh
  // page, so errors must be looked for in the body.
  expect(refused).toMatchObject({ status: 200, body: { error: expect.any(String) } });
  expect(refused.body.page.rows).toMatchObject([{ heldByOthers: 8, myQuantity: 0, myHoldId: null }]);

  // Ending the hold at the present moment stands in for waiting until it runs out; the mate's 3
  // then fit.
  await sandbox.db.query(`update service.stock_holds set ends_at = now() where from_id = $1`, [store.id]);
  expect((await asMate('POST', '/van-stock/holds', hold(3))).body.error).toBeUndefined();

  const { id, members } = await createBusiness(sandbox);
  const pipe = await insertRow(sandbox.db, 'materials', { business_id: id, name: 'Pipe' });
  const elsewhere = await apiOf(sandbox, await signIn(sandbox, members[0]));
  // No location was set up for this business, so the change can only succeed if a default one is
  // made on the way.
  const added = await elsewhere('PATCH', `/catalogue/material/${pipe.id}`, { stockDelta: 2 });
  expect(added.body).toEqual({ quantityOnHand: 2 });
  // The hold names locations and a valve of the first business, which an outsider must be told do
  // not exist.
  expect((await elsewhere('POST', '/van-stock/holds', hold(1))).status).toBe(404);
});
