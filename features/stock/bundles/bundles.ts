import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiPatch, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, idsOf, supabase } from '@/data/backend';
import { readAll } from '@/data/reading/read-all';
import type { RecordKind } from '@/data/reading/use-record';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { bundlePrice } from '@/features/sales/line-item-catalogue';
import { toCents } from '@/rules';

/** Something of the catalogue in a bundle, with the name and the price that it had when it was added. */
export interface BundleItem {
  type: 'material' | 'product' | 'service';
  id: string;
  name: string;
  quantity: number;
  /** In major units. */
  unitPrice: number;
}

/** Parts and labour that are sold as one line. */
export interface Bundle {
  id: string;
  name: string;
  /** What customers read. */
  description: string | null;
  items: BundleItem[];
  /** It can be put on estimates and invoices. */
  isActive: boolean;
  /** The plan that comes with it. */
  maintenancePlanId: string | null;
  planDiscountPercent: number;
  totalCents: number;
}

export const bundleTotalCents = (items: readonly BundleItem[]): number => toCents(bundlePrice(items));

/** All bundles of the business by name, offered or not. */
export function useBundles() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['bundles', businessId],
    queryFn: async () => {
      const rows = await readAll(() =>
        bundlesOf(businessId ?? '')
          .order('name')
          .order('id'),
      );
      return rows.map(toBundle);
    },
    enabled: Boolean(businessId),
  });
}

export const bundleRecord: RecordKind<Bundle> = {
  key: ['bundle'],
  async read(businessId, id) {
    const data = await bundlesOf(businessId).eq('id', id).maybeSingle().then(dataOf);
    return data && toBundle(data);
  },
};

const bundlesOf = (businessId: string) =>
  supabase
    .from('bundles')
    .select(
      'id, name, customer_facing_description, items, is_active, maintenance_plan_id, plan_discount_percent',
    )
    .eq('business_id', businessId);

type BundleRow = NonNullable<Awaited<ReturnType<typeof bundlesOf>>['data']>[number];

function toBundle(row: BundleRow): Bundle {
  const items: unknown[] = Array.isArray(row.items) ? row.items : [];
  return {
    id: row.id,
    name: row.name,
    description: row.customer_facing_description,
    items: items as BundleItem[],
    isActive: row.is_active,
    maintenancePlanId: row.maintenance_plan_id,
    planDiscountPercent: Number(row.plan_discount_percent),
    totalCents: bundleTotalCents(items as BundleItem[]),
  };
}

export interface BundleInput {
  name: string;
  customerFacingDescription: string;
  items: BundleItem[];
  maintenancePlanId: string | null;
  planDiscountPercent: number;
}

export const useCreateBundle = () =>
  useWrite({
    changes: 'bundle',
    write: (bundle: BundleInput) => apiPost('/api/mobile/bundles', bundle),
    place: 'new-bundle',
    once: { find: ({ name }) => findBundleIds(name), answer: () => null },
  });

async function findBundleIds(name: string): Promise<string[]> {
  return supabase.from('bundles').select('id').eq('name', name).then(idsOf);
}

export const useUpdateBundle = (id: string) =>
  useWrite({
    changes: 'bundle',
    id,
    place: `bundle:${id}`,
    write: (bundle: BundleInput) => apiPatch(pathOf(id), bundle),
  });

export const useSetBundleActive = (id: string) =>
  useWrite({
    changes: 'bundle',
    id,
    write: (active: boolean) => apiDelete(pathOf(id), { active }),
  });

const pathOf = (id: string) => `/api/mobile/bundles/${pathId(id)}`;
