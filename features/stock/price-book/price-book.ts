import type { PostgrestSingleResponse } from '@supabase/supabase-js';
import { useQuery } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import { readAll } from '@/data/reading/read-all';
import { containing } from '@/data/reading/search-text';
import { useSession } from '@/data/session';
import { useMay } from '@/data/use-may';
import { buildPriceBook, MINUTE_MS, type PriceBookRow } from '@/rules';
import type { BundleItem } from '../bundles/bundles';

export type PriceBookType = PriceBookRow['type'];
export type PriceBookFilter = 'all' | PriceBookType;

export interface PriceBook {
  entries: PriceBookRow[];
  /** What is in each bundle, by its id. */
  bundleItems: Map<string, BundleItem[]>;
  /** Of these there are more than were read: the search finds the others. */
  cutOff: PriceBookType[];
}

/** So many of a type are read at once. */
export const PRICE_BOOK_LIMIT = 200;

/** What the member may see of the price book. */
export const usePriceBookAccess = () => ({
  canSeeInventory: useMay('inventory:read'),
  canSeeServices: useMay('services:read'),
  canSeeBundles: useMay('bundles:read'),
});

type PriceBookAccess = ReturnType<typeof usePriceBookAccess>;

/** What the business sells, with what it costs and earns. */
export function usePriceBook(search: string, filter: PriceBookFilter) {
  const businessId = useSession().membership?.businessId;
  const access = usePriceBookAccess();
  const { canSeeInventory, canSeeServices, canSeeBundles } = access;
  const text = search.trim();
  return useQuery({
    queryKey: ['price-book', businessId, text, filter, canSeeInventory, canSeeServices, canSeeBundles],
    queryFn: () => fetchPriceBook(businessId ?? '', text, filter, access),
    enabled: Boolean(businessId),
    staleTime: 5 * MINUTE_MS,
  });
}

async function fetchPriceBook(
  businessId: string,
  text: string,
  filter: PriceBookFilter,
  { canSeeInventory, canSeeServices, canSeeBundles }: PriceBookAccess,
): Promise<PriceBook> {
  const offered = { business_id: businessId, is_active: true };
  const coded = containing(text, 'name', 'sku');
  const named = containing(text, 'name');
  const cutOff: PriceBookType[] = [];

  /** The type's first rows by name, unless the member may not or does not want to see them. */
  async function firstOf<Row>(
    type: PriceBookType,
    maySee: boolean,
    table: () => Sorted<Row>,
  ): Promise<Row[]> {
    if (!maySee || (filter !== 'all' && filter !== type)) return [];
    const data = await table()
      .order('name')
      .order('id')
      .limit(PRICE_BOOK_LIMIT + 1)
      .then(dataOf);
    if (data.length > PRICE_BOOK_LIMIT) cutOff.push(type);
    return data.slice(0, PRICE_BOOK_LIMIT);
  }

  const [products, materials, services, bundles, suppliers] = await Promise.all([
    firstOf('product', canSeeInventory, () =>
      supabase
        .from('products')
        .select('id, name, sku, cost_price, unit_price, supplier_id')
        .match(offered)
        .or(coded),
    ),
    firstOf('material', canSeeInventory, () =>
      supabase
        .from('materials')
        .select('id, name, sku, unit_cost, retail_price, supplier_id')
        .match(offered)
        .or(coded),
    ),
    firstOf('service', canSeeServices, () =>
      supabase.from('services').select('id, name, category, default_price').match(offered).or(named),
    ),
    firstOf('bundle', canSeeBundles, () =>
      supabase
        .from('bundles')
        .select('id, name, customer_facing_description, items')
        .match(offered)
        .or(named),
    ),
    canSeeInventory
      ? readAll(() => supabase.from('suppliers').select('id, name').eq('business_id', businessId).order('id'))
      : [],
  ]);
  const filled = bundles.map((bundle) => ({
    ...bundle,
    items: Array.isArray(bundle.items) ? (bundle.items as unknown[] as BundleItem[]) : [],
  }));
  return {
    entries: buildPriceBook({ products, materials, services, bundles: filled, suppliers }),
    bundleItems: new Map(filled.map(({ id, items }) => [id, items])),
    cutOff,
  };
}

interface Sorted<Row> {
  order(column: string): this;
  limit(count: number): PromiseLike<PostgrestSingleResponse<Row[]>>;
}
