// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import { insertRows } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const { useCustomerProperties, useCustomers } = await import('./customers');
const { mapQuery, shortAddress } = await import('./property-address');

test('customers are found by name, phone or e-mail as typed, each once, and never a deleted one', async () => {
  const { id: business_id, members } = await createBusiness(sandbox);
  const created_at = '2026-05-01T08:00:00Z';
  await insertRows(sandbox.db, 'customers', [
    ...Array.from({ length: 61 }, (_, place) => ({
      business_id,
      created_at,
      full_name: `Imported ${place}`,
    })),
    { business_id, created_at, full_name: 'Importer', deleted_at: created_at },
    { business_id, created_at, full_name: 'Ada_Co, (100%)', email: 'office@ada.example', phone: '0161 22' },
  ]);
  const { run } = await signIn(members[0]);
  const find = async (search: string) => {
    const list = run(() => useCustomers(search, 'oldest'));
    await vi.waitFor(() => {
      list.current.loadMore();
      expect(list.current.isSuccess && list.current.exhausted).toBe(true);
    });
    return list.current.items.map(({ fullName }) => fullName);
  };

  expect(new Set(await find(' import '))).toHaveLength(61);
  for (const search of ['a_c', ', (1', '0%', 'OFFICE@', '61 2']) {
    expect(await find(search)).toEqual(['Ada_Co, (100%)']);
  }
  expect(await find('a%o')).toEqual([]);
});

test("a customer's sites begin with the main one, and their address reads in one line", async () => {
  const { members, customer } = await createBusiness(sandbox);
  await insertRows(sandbox.db, 'properties', [
    { customer_id: customer.id, address: { line1: ' ', city: 'Whitford', postalCode: '', lat: 'north' } },
  ]);
  const { run } = await signIn(members[0]);
  const sites = run(() => useCustomerProperties(customer.id));
  await vi.waitFor(() => expect(sites.current.data).toHaveLength(2));
  expect(sites.current.data?.map(({ label, address }) => [label, shortAddress(address)])).toEqual([
    ['Home', '14 Mill Lane, Whitford, WF4 2QT'],
    [null, 'Whitford'],
  ]);
  expect(shortAddress({ line1: '', city: ' ' })).toBeNull();
  expect(shortAddress(null)).toBeNull();
  expect(mapQuery({ city: 'Whitford', lat: 51.5, lng: 0 })).toBe('51.5,0');
  expect(mapQuery({ city: 'Whitford', lat: 51.5 })).toBe('Whitford');
  expect(mapQuery({ lat: 51.5, lng: 0 })).toBeNull();
});
