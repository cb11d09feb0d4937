// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import { apiOf, signIn as connect, createBusiness } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const { useCustomerProperties, useCustomers } = await import('./customers');
const {
  useCreateCustomer,
  useCreateProperty,
  useCustomer,
  useDeleteCustomer,
  useDeleteProperty,
  useNameOnFile,
  useUpdateCustomer,
  useUpdateProperty,
} = await import('./customer-record');

const MILL_LANE = {
  isPrimary: true,
  line1: '14 Mill Lane',
  city: 'Whitford',
  region: '',
  postalCode: 'WF4 2QT',
  country: 'GB',
};

test('a link gives nobody the name of another', async () => {
  const { members, jobs } = await createBusiness(sandbox);
  const { run } = await signIn(members[0]);
  const [customer] = await sandbox.db.query<{ id: string; full_name: string }>(
    `select id, full_name from customers where id = $1`,
    [jobs[0].customer_id],
  );
  const name = run(() => useNameOnFile(customer?.id ?? '', 'Somebody Else'));
  await vi.waitFor(() => expect(name.current).toBe(customer?.full_name));
});

test('a new customer stands first in the list, with their address; changes and the end show everywhere', async () => {
  const { members, jobs } = await createBusiness(sandbox);
  const { run } = await signIn(members[0]);
  const list = run(() => useCustomers(''));
  await vi.waitFor(() => expect(list.current.items).toHaveLength(1));

  const create = run(() => useCreateCustomer().mutateAsync);
  const contact = { fullName: 'Ada Quill', phone: '0161 496 0000', email: 'ada@quill.example' };
  const { id, addressSaved } = await create.current({
    ...contact,
    tags: ['landlord'],
    firstAddress: MILL_LANE,
  });
  expect(addressSaved).toBe(true);
  await vi.waitFor(() =>
    expect(list.current.items[0]).toMatchObject({ ...contact, id, primaryAddress: { city: 'Whitford' } }),
  );

  const page = run(() => ({
    customer: useCustomer(id).data,
    update: useUpdateCustomer(id).mutateAsync,
    remove: useDeleteCustomer(id).mutateAsync,
  }));
  await vi.waitFor(() => expect(page.current.customer?.properties).toHaveLength(1));
  await page.current.update({ fullName: 'Ada Quill', notes: 'Ring twice', tags: [] });
  await vi.waitFor(() =>
    expect(page.current.customer).toMatchObject({ phone: null, email: null, notes: 'Ring twice', tags: [] }),
  );

  await sandbox.db.query(`update jobs set customer_id = $1 where id = $2`, [id, jobs[0].id]);
  await page.current.remove();
  await vi.waitFor(() => expect(list.current.items).toHaveLength(1));
  const reopened = run(() => useCustomer(id));
  await vi.waitFor(() => expect(reopened.current.data).toBeNull());
  expect(await sandbox.db.query(`select customer_id from jobs where id = $1`, [jobs[0].id])).toEqual([
    { customer_id: id },
  ]);
});

test('a customer whose first address is refused is added all the same, and the member hears of it', async () => {
  const { members } = await createBusiness(sandbox);
  const { run } = await signIn(members[0]);
  const create = run(() => useCreateCustomer().mutateAsync);
  const firstAddress = { ...MILL_LANE, country: '' };
  const { id, addressSaved } = await create.current({ fullName: 'Ada Quill', tags: [], firstAddress });
  expect(addressSaved).toBe(false);
  const page = run(() => useCustomer(id));
  await vi.waitFor(() => expect(page.current.data).toMatchObject({ fullName: 'Ada Quill', properties: [] }));

  const misspelt = create.current({ fullName: 'Ada Quill', email: 'ada at quill', tags: [] });
  await expect(misspelt).rejects.toMatchObject({ status: 400, messageKey: 'errors.validation.email' });
});

test.each(['customers', 'customers/*/properties'])(
  'a new customer has their one address also after the answer of %s was lost',
  async (path) => {
    const { members } = await createBusiness(sandbox);
    const { run } = await signIn(members[0]);
    const create = run(() => useCreateCustomer().mutateAsync);
    await sandbox.faults.add({ path: `/api/mobile/${path}`, method: 'POST', answer: 'lost' });
    const added = await create.current({ fullName: 'Ada Quill', tags: [], firstAddress: MILL_LANE });
    expect(added.addressSaved).toBe(true);
    const page = run(() => useCustomer(added.id));
    await vi.waitFor(() => expect(page.current.data?.properties).toHaveLength(1));
  },
);

test('a customer has one main site, which keeps its place on the map until it moves', async () => {
  const { members, customer, property } = await createBusiness(sandbox);
  const { run } = await signIn(members[0]);
  const page = run(() => ({
    sites: useCustomerProperties(customer.id).data?.map(({ label, address, isPrimary }) => [
      label,
      isPrimary,
      address?.lat,
    ]),
    add: useCreateProperty(customer.id).mutateAsync,
    change: useUpdateProperty(customer.id, property.id).mutateAsync,
    remove: useDeleteProperty(customer.id).mutateAsync,
  }));
  await sandbox.db.query(`update properties set address = $2 where id = $1`, [
    property.id,
    { line1: '14 Mill Lane', city: 'Whitford', region: '', postalCode: 'WF4 2QT', country: 'GB', lat: 51.5 },
  ]);

  await page.current.add({ ...MILL_LANE, label: 'Flat', line1: '3 Quay Street' });
  await page.current.change({ ...MILL_LANE, label: 'Home', isPrimary: false });
  await vi.waitFor(() =>
    expect(page.current.sites).toEqual([
      ['Flat', true, undefined],
      ['Home', false, 51.5],
    ]),
  );
  await page.current.change({ ...MILL_LANE, label: 'Home', line1: '15 Mill Lane' });
  await vi.waitFor(() =>
    expect(page.current.sites).toEqual([
      ['Home', true, undefined],
      ['Flat', false, undefined],
    ]),
  );
  await page.current.remove(property.id);
  await vi.waitFor(() => expect(page.current.sites).toHaveLength(1));

  const ofCustomer = `from properties where customer_id = $1`;
  const [flat = { id: '' }] = await sandbox.db.query<{ id: string }>(`delete ${ofCustomer} returning id`, [
    customer.id,
  ]);
  await expect(page.current.remove(flat.id)).rejects.toMatchObject({ status: 404 });
  // What a colleague has deleted meanwhile goes from this phone as well.
  await vi.waitFor(() => expect(page.current.sites).toEqual([]));
});

test('nobody reads or changes the customers of another business, and a technician changes none', async () => {
  const { customer, property } = await createBusiness(sandbox);
  const { members, customer: own } = await createBusiness(sandbox, { members: [{ role: 'owner' }, {}] });
  const asStranger = await signIn(members[0]);
  const page = asStranger.run(() => ({
    customer: useCustomer(customer.id),
    damaged: useCustomer('../jobs'),
    remove: useDeleteCustomer(customer.id).mutateAsync,
    // Their own customer, but not this customer's site.
    removeSite: useDeleteProperty(own.id).mutateAsync,
  }));
  await vi.waitFor(() => expect(page.current.customer.data).toBeNull());
  expect(page.current.damaged.data).toBeNull();
  await expect(page.current.remove()).rejects.toMatchObject({
    status: 404,
    messageKey: 'errors.mobileApi.customerGone',
  });
  await expect(page.current.removeSite(property.id)).rejects.toMatchObject({
    status: 404,
    messageKey: 'errors.customers.addressGone',
  });

  const asTechnician = await apiOf(sandbox, await connect(sandbox, members[1]));
  expect((await asTechnician('DELETE', `/customers/${own.id}`)).status).toBe(403);
});
