import { supabase } from '@/data/backend';
import { LONGEST_ANSWER } from '@/data/reading/read-all';
import { useSession } from '@/data/session';
import { findInCatalogue } from '@/features/stock/catalogue/catalogue-list';
import { MINUTE_MS } from '@/rules';
import { usePagedQuery } from '@/ui';

/** Something that can be booked on a job. */
export interface JobCatalogItem {
  /** Its kind and its row's id, such as "material:" and the id. */
  id: string;
  kind: 'material' | 'product' | 'service';
  name: string;
  /** In major units: of goods what they cost, of services the price. */
  unitAmount: number;
  unit: string | null;
  /** Null for what has no stock. */
  onHand: number | null;
  barcode: string | null;
}

type Kind = JobCatalogItem['kind'];

/** The business's items of a kind with the text in their name or barcode, by name. */
const ITEMS = {
  material: (businessId: string, text: string) =>
    findInCatalogue(
      supabase.from('materials').select('id, name, unit, unit_cost, quantity_on_hand, barcode'),
      { businessId, text, filter: 'all' },
      ['name', 'barcode'],
      ({ id, name, unit, unit_cost, quantity_on_hand, barcode }): JobCatalogItem => ({
        id: `material:${id}`,
        kind: 'material',
        name,
        unitAmount: unit_cost ?? 0,
        unit,
        onHand: quantity_on_hand,
        barcode,
      }),
    ),
  product: (businessId: string, text: string) =>
    findInCatalogue(
      supabase.from('products').select('id, name, cost_price, quantity_on_hand, barcode'),
      { businessId, text, filter: 'all' },
      ['name', 'barcode'],
      ({ id, name, cost_price, quantity_on_hand, barcode }): JobCatalogItem => ({
        id: `product:${id}`,
        kind: 'product',
        name,
        unitAmount: cost_price ?? 0,
        unit: null,
        onHand: quantity_on_hand,
        barcode,
      }),
    ),
  service: (businessId: string, text: string) =>
    findInCatalogue(
      supabase.from('services').select('id, name, default_price'),
      { businessId, text, filter: 'active' },
      ['name'],
      ({ id, name, default_price }): JobCatalogItem => ({
        id: `service:${id}`,
        kind: 'service',
        name,
        unitAmount: default_price ?? 0,
        unit: null,
        onHand: null,
        barcode: null,
      }),
    ),
};

function useItems(kind: Kind, text: string) {
  const businessId = useSession().membership?.businessId;
  return usePagedQuery({
    queryKey: ['job-catalog', kind, businessId, text],
    enabled: Boolean(businessId),
    build: () => ITEMS[kind](businessId ?? '', text),
    map: (items) => items,
    staleTime: 10 * MINUTE_MS,
  });
}

/** What a search finds, page by page: materials, then products, then services. */
export function useJobCatalog(search: string) {
  const text = search.trim();
  const kinds = [useItems('material', text), useItems('product', text), useItems('service', text)] as const;
  // A kind is shown once all of the one before it is.
  const goesOn = kinds.findIndex(({ data, exhausted }) => !data || !exhausted);
  const last = kinds[goesOn] ?? kinds[2];
  const items = kinds.slice(0, kinds.indexOf(last) + 1).flatMap((kind) => kind.items);
  return {
    ...last,
    items,
    isLoading: last.isLoading && items.length === 0,
    refetch: () => Promise.all(kinds.map(({ refetch }) => refetch())),
  };
}

/** Finds the first item on which a scanned code, in capitals, stands. */
export function useItemByCode() {
  const businessId = useSession().membership?.businessId ?? '';
  return async (code: string): Promise<JobCatalogItem | undefined> => {
    const goods = [ITEMS.material, ITEMS.product].map((find) =>
      find(businessId, code).range(0, LONGEST_ANSWER - 1),
    );
    for (const { data, error } of await Promise.all(goods)) {
      if (error) throw error;
      const item = data?.find(({ barcode }) => barcode?.toUpperCase() === code);
      if (item) return item;
    }
    return undefined;
  };
}
