import { type InfiniteData, useQuery, useQueryClient } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { readAll } from '@/data/reading/read-all';
import { containing } from '@/data/reading/search-text';
import { useSession } from '@/data/session';
import type { MessageKey } from '@/i18n';
import { usePagedQuery } from '@/ui';
import { type PropertyAddress, readAddress } from './property-address';

/** Who a customer is, and how to reach them. */
export interface CustomerContact {
  id: string;
  fullName: string;
  phone: string | null;
  email: string | null;
  primaryAddress: PropertyAddress | null;
}

/** A customer as lists show them. */
export interface CustomerListItem extends CustomerContact {
  propertyCount: number;
}

export const CUSTOMER_SORTS = [
  { value: 'recent', label: 'mobile.reviews.sortNewest' },
  { value: 'name', label: 'mobile.sort.nameAZ' },
  { value: 'oldest', label: 'mobile.reviews.sortOldest' },
] as const satisfies readonly { value: string; label: MessageKey }[];

/** The business's customers, page by page; `sort` is a value of `CUSTOMER_SORTS`. */
export function useCustomers(search: string, sort = 'recent') {
  const businessId = useSession().membership?.businessId;
  const text = search.trim();
  return usePagedQuery({
    queryKey: ['customers', businessId, text, sort],
    enabled: Boolean(businessId),
    build: () => findCustomers(businessId ?? '', text, sort),
    map: (rows) => rows.map(toListItem),
  });
}

export function findCustomers(businessId: string, search: string, sort: string) {
  let customers = supabase
    .from('customers')
    .select('id, full_name, phone, email, properties(address, is_primary)')
    .eq('business_id', businessId)
    .is('deleted_at', null);
  if (search !== '') customers = customers.or(containing(search, 'full_name', 'phone', 'email'));
  customers =
    sort === 'name'
      ? customers.order('full_name')
      : customers.order('created_at', { ascending: sort === 'oldest' });
  // Rows that tie would otherwise change places between two pages.
  return customers.order('id').order('id', { referencedTable: 'properties' });
}

type CustomerRow = NonNullable<Awaited<ReturnType<typeof findCustomers>>['data']>[number];

function toListItem({ id, full_name, phone, email, properties }: CustomerRow): CustomerListItem {
  const main = properties.find((property) => property.is_primary) ?? properties[0];
  return {
    id,
    fullName: full_name ?? '',
    phone,
    email,
    primaryAddress: readAddress(main?.address),
    propertyCount: properties.length,
  };
}

/** A customer as a list on this phone last showed them: their page can open with that. */
export function useListedCustomer(customerId: string): CustomerContact | undefined {
  const lists = useQueryClient().getQueriesData<InfiniteData<CustomerListItem[]>>({
    queryKey: ['customers'],
  });
  return lists.flatMap(([, list]) => list?.pages.flat() ?? []).find(({ id }) => id === customerId);
}

/** A site at which work is done for a customer. */
export interface CustomerProperty {
  id: string;
  /** What people call the site. */
  label: string | null;
  address: PropertyAddress | null;
  isPrimary: boolean;
}

/** The customer's sites, the main one first; nothing is read without a customer. */
export function useCustomerProperties(customerId: string | null | undefined) {
  return useQuery({
    queryKey: ['customer-properties', customerId],
    queryFn: () => fetchCustomerProperties(customerId ?? ''),
    enabled: Boolean(customerId),
  });
}

export async function fetchCustomerProperties(customerId: string): Promise<CustomerProperty[]> {
  const properties = await readAll(() =>
    supabase
      .from('properties')
      .select('id, label, address, is_primary')
      .eq('customer_id', customerId)
      .order('is_primary', { ascending: false })
      .order('id'),
  );
  return properties.map(toProperty);
}

interface PropertyRow {
  id: string;
  label: string | null;
  address: unknown;
  is_primary: boolean;
}

export const toProperty = ({ id, label, address, is_primary }: PropertyRow): CustomerProperty => ({
  id,
  label,
  address: readAddress(address),
  isPrimary: is_primary,
});
