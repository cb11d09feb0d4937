// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import { insertRow } from '@/sandbox/rows';
import { apiOf, signIn as connect, createBusiness } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const { useCatalogue, useSupplierOptions } = await import('./catalogue-list');
const {
  useAdjustStock,
  useCatalogueItem,
  useCreateCatalogueItem,
  useSetCatalogueItemActive,
  useUpdateCatalogueItem,
} = await import('./catalogue-item');
const { itemBody, itemFields } = await import('./item-form');

async function openBusiness() {
  const business = await createBusiness(sandbox, { members: [{ role: 'owner' }, {}] });
  const store = await insertRow(sandbox.db, 'warehouses', {
    business_id: business.id,
    name: 'Store',
    is_default: true,
  });
  return { ...business, store };
}

const form = (kind: 'material' | 'supplier', typed: Record<string, string>) => {
  const empty = itemFields(kind, null);
  const body = itemBody(kind, { ...empty, ...typed }, empty);
  if (!body) throw new Error('The form is not complete');
  return body;
};

test('a material is added, priced by its markup, stocked, renamed and retired, and the list knows it all', async () => {
  const { members } = await openBusiness();
  const { run } = await signIn(members[0]);
  const page = run(() => ({
    list: useCatalogue('material', '').items,
    inUse: useCatalogue('material', '', 'active').items,
    suppliers: useSupplierOptions().data,
    addSupplier: useCreateCatalogueItem('supplier').mutateAsync,
    add: useCreateCatalogueItem('material').mutateAsync,
  }));
  await vi.waitFor(() => expect(page.current.suppliers).toEqual([]));
  await page.current.addSupplier(form('supplier', { name: 'Copperline' }));
  await vi.waitFor(() => expect(page.current.suppliers).toHaveLength(1));
  const supplierId = page.current.suppliers?.[0]?.id ?? '';

  const pipe = { name: 'Pipe 100%', barcode: ' dorv-ab12cd34 ', unitCost: '12,50', supplierId };
  await page.current.add(form('material', { ...pipe, markupType: 'percent', markupValue: '10' }));
  await vi.waitFor(() =>
    expect(page.current.list).toEqual([
      {
        id: expect.any(String),
        name: 'Pipe 100%',
        subtitle: null,
        amountCents: 1375,
        onHand: null,
        unit: 'each',
        isActive: true,
      },
    ]),
  );

  const id = page.current.list[0]?.id ?? '';
  const item = run(() => ({
    record: useCatalogueItem('material', id).data,
    stock: useAdjustStock('material', id).mutateAsync,
    update: useUpdateCatalogueItem('material', id).mutateAsync,
    setActive: useSetCatalogueItemActive('material', id).mutateAsync,
  }));
  await vi.waitFor(() => expect(item.current.record).toMatchObject({ barcode: 'DORV-AB12CD34' }));
  expect(await item.current.stock(2.5)).toEqual({ quantityOnHand: 2.5 });
  expect(await item.current.stock(-0.1)).toEqual({ quantityOnHand: 2.4 });
  await expect(item.current.stock(-3)).rejects.toMatchObject({ status: 409 });
  await expect(item.current.stock(0)).rejects.toMatchObject({
    messageKey: 'errors.catalogue.nonZeroAmount',
  });
  await vi.waitFor(() => expect(item.current.record?.quantity_on_hand).toBe(2.4));
  const shelves = `select sum(quantity_on_hand) as lying from material_stock_locations where material_id = $1`;
  expect(await sandbox.db.query(shelves, [id])).toEqual([{ lying: 2.4 }]);

  await item.current.update(form('material', { name: 'Pipe', retailPrice: '20' }));
  await item.current.setActive(false);
  await vi.waitFor(() => {
    expect(page.current.list).toMatchObject([{ name: 'Pipe', amountCents: 2000, isActive: false }]);
    expect(page.current.inUse).toEqual([]);
  });
  expect(item.current.record).toMatchObject({ barcode: null, supplier_id: null, markup_type: null });
});

test('a search finds what was typed and nothing else, past the first page too', async () => {
  const { id, members } = await openBusiness();
  await sandbox.db.query(
    `insert into materials (business_id, name, sku)
     select $1, 'Elbow ' || to_char(n, 'fm000'), case when n = 77 then '50%_off' end from generate_series(1, 75 + 3) n`,
    [id],
  );
  const { run } = await signIn(members[0]);
  const list = run(() => useCatalogue('material', 'elbow'));
  await vi.waitFor(() => expect(list.current.items).toHaveLength(30));
  await list.current.loadMore();
  await vi.waitFor(() => expect(list.current.items).toHaveLength(60));
  await list.current.loadMore();
  await vi.waitFor(() => expect(list.current.exhausted).toBe(true));
  expect(new Set(list.current.items.map(({ name }) => name)).size).toBe(78);

  const coded = run(() => useCatalogue('material', ' 0%_o '));
  await vi.waitFor(() => expect(coded.current.items.map(({ name }) => name)).toEqual(['Elbow 077']));
});

test('an item that was added without an answer is not added twice', async () => {
  const { id, members } = await openBusiness();
  const { run } = await signIn(members[0]);
  const add = run(() => useCreateCatalogueItem('material').mutateAsync);
  await sandbox.faults.add({ path: '/api/mobile/catalogue/*', answer: 'lost' });
  await add.current(form('material', { name: 'Pipe' }));
  expect(await sandbox.db.query(`select name from materials where business_id = $1`, [id])).toHaveLength(1);
});

test('the service refuses numbers that it can’t be sure of, other businesses’ records and members without the right', async () => {
  const { members } = await openBusiness();
  const stranger = await createBusiness(sandbox);
  const supplier = await insertRow(sandbox.db, 'suppliers', { business_id: stranger.id, name: 'Theirs' });
  const material = await insertRow(sandbox.db, 'materials', { business_id: stranger.id, name: 'Theirs' });
  const call = await apiOf(sandbox, await connect(sandbox, members[0]));
  const send = async (method: string, path: string, body: object) =>
    (await call(method, `/catalogue/${path}`, body)).status;

  expect(await send('POST', 'material', { name: 'Pipe', unitCost: '1.234.5' })).toBe(400);
  expect(await send('POST', 'material', { name: 'Pipe', supplierId: supplier.id })).toBe(404);
  expect(await send('PATCH', `material/${material.id}`, { name: 'Mine' })).toBe(404);
  expect(await send('PATCH', `material/${material.id}`, { stockDelta: 3 })).toBe(404);
  expect(await send('DELETE', `material/${material.id}`, { active: false })).toBe(404);

  const asTechnician = await apiOf(sandbox, await connect(sandbox, members[1]));
  expect((await asTechnician('POST', '/catalogue/material', { name: 'Pipe' })).status).toBe(403);
});

test('the code on a unit leads to it, also in the capitals that a scanner gives', async () => {
  const { id, members, customer } = await openBusiness();
  const boiler = await insertRow(sandbox.db, 'customer_equipment', {
    business_id: id,
    customer_id: customer.id,
    name: 'Norrick 30',
  });
  const call = await apiOf(sandbox, await connect(sandbox, members[0]));
  const { body } = await call('GET', `/equipment/${boiler.id}/qr`);
  expect(body).toMatchObject({ name: 'Norrick 30', target: `${sandbox.url}/asset/${boiler.id}` });
  const scanned = encodeURIComponent(body.target.toUpperCase());
  expect((await call('GET', `/lookup?q=${scanned}`)).body.exact).toMatchObject({
    kind: 'equipment',
    id: boiler.id,
  });
});
