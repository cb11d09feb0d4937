import { type QueryClient, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { apiDelete, apiPatch, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { supabase } from '@/data/backend';
import { isRowId } from '@/data/operation-ids';
import { useSession } from '@/data/session';
import { refreshPages } from '@/features/refresh-pages';
import { type CustomerContact, type CustomerProperty, toProperty } from './customers';

/** One customer as their own page shows them. */
export interface CustomerDetail extends CustomerContact {
  notes: string | null;
  tags: string[];
  createdAt: string;
  /** The main one first. */
  properties: CustomerSite[];
}

export interface CustomerSite extends CustomerProperty {
  /** How to get in. */
  notes: string | null;
}

const customerKey = (customerId: string) => ['customer', customerId];

/** The customer; null when the business has none with this id, or no longer. */
export function useCustomer(customerId: string) {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: customerKey(customerId),
    queryFn: () => fetchCustomer(businessId ?? '', customerId),
    enabled: Boolean(businessId),
  });
}

async function fetchCustomer(businessId: string, customerId: string): Promise<CustomerDetail | null> {
  // A damaged link names nobody, and the table would answer with a riddle.
  if (!isRowId(customerId)) return null;
  const { data: customer, error } = await supabase
    .from('customers')
    .select(
      'id, full_name, email, phone, notes, tags, created_at, properties(id, label, address, is_primary, notes)',
    )
    .eq('id', customerId)
    .eq('business_id', businessId)
    .is('deleted_at', null)
    .order('is_primary', { referencedTable: 'properties', ascending: false })
    .order('id', { referencedTable: 'properties' })
    .maybeSingle();
  if (error) throw error;
  if (!customer) return null;

  const properties = customer.properties.map((site) => ({ ...toProperty(site), notes: site.notes }));
  return {
    id: customer.id,
    fullName: customer.full_name ?? '',
    phone: customer.phone,
    email: customer.email,
    primaryAddress: properties[0]?.address ?? null,
    notes: customer.notes,
    tags: customer.tags ?? [],
    createdAt: customer.created_at,
    properties,
  };
}

/** The customer's own fields, always sent whole: what is left out is cleared. */
export interface CustomerInput {
  fullName: string;
  phone?: string;
  email?: string;
  notes?: string;
  tags: string[];
}

export interface PropertyInput {
  label?: string;
  notes?: string;
  isPrimary: boolean;
  line1: string;
  line2?: string;
  city: string;
  region: string;
  postalCode: string;
  /** ISO 3166-1 alpha-2. */
  country: string;
}

export interface NewCustomer extends CustomerInput {
  firstAddress?: PropertyInput;
}

/** Adds a customer and, in the same go, their first address: it goes out even if the member leaves the form. */
export function useCreateCustomer() {
  const client = useQueryClient();
  return useMutation({
    mutationFn: async ({ firstAddress, ...customer }: NewCustomer) => {
      const { id } = await apiPost<{ id: string }>('/api/mobile/customers', customer);
      const addressSaved =
        !firstAddress ||
        (await apiPost(`${pathOf(id)}/properties`, firstAddress).then(
          () => true,
          () => false,
        ));
      return { id, addressSaved };
    },
    onSuccess: ({ id }) => refreshCustomer(client, id),
  });
}

export function useUpdateCustomer(customerId: string) {
  return useCustomerWrite(customerId, (customer: CustomerInput) => apiPatch(pathOf(customerId), customer));
}

/** Saves a site of the customer; without its id a new one is made. */
export function useSaveProperty(customerId: string, propertyId?: string) {
  return useCustomerWrite(customerId, (property: PropertyInput) =>
    propertyId === undefined
      ? apiPost(`${pathOf(customerId)}/properties`, property)
      : apiPatch(`${pathOf(customerId)}/properties/${pathId(propertyId)}`, property),
  );
}

export function useDeleteProperty(customerId: string) {
  return useCustomerWrite(customerId, (propertyId: string) =>
    apiDelete(`${pathOf(customerId)}/properties/${pathId(propertyId)}`, {}),
  );
}

export function useDeleteCustomer(customerId: string) {
  const client = useQueryClient();
  return useMutation({
    mutationFn: () => apiDelete(pathOf(customerId), {}),
    onSuccess: () => {
      void client.invalidateQueries({ queryKey: ['customers'] });
      // The page still shows them on its way out; whoever opens it next is told that they are gone.
      for (const queryKey of ownKeys(customerId)) {
        void client.invalidateQueries({ queryKey, refetchType: 'none' });
      }
    },
  });
}

const pathOf = (customerId: string) => `/api/mobile/customers/${pathId(customerId)}`;

const ownKeys = (customerId: string) => [customerKey(customerId), ['customer-properties', customerId]];

function useCustomerWrite<Input>(customerId: string, write: (input: Input) => Promise<unknown>) {
  const client = useQueryClient();
  return useMutation({ mutationFn: write, onSuccess: () => refreshCustomer(client, customerId) });
}

const refreshCustomer = (client: QueryClient, customerId: string) =>
  refreshPages(client, [['customers'], ...ownKeys(customerId)]);
