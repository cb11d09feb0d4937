import { useQuery } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import { containing } from '@/data/reading/search-text';
import { useSession } from '@/data/session';
import { MINUTE_MS, materialSellPrice } from '@/rules';

/** Something of the catalogue, priced as a line that is made from it. */
export interface CatalogueChoice {
  kind: 'material' | 'product' | 'service' | 'bundle';
  id: string;
  name: string;
  /** In major units. */
  unitPrice: number;
  /** Null for the business's default rate. */
  taxRateId: string | null;
}

const MOST_OF_A_KIND = 50;

/** What the business sells and still offers, by name; the search finds what it leaves out. */
export function useLineItemCatalogue(search: string, { includeBundles = true } = {}) {
  const businessId = useSession().membership?.businessId;
  const text = search.trim();
  return useQuery({
    queryKey: ['line-item-catalogue', businessId, text, includeBundles],
    queryFn: () => fetchChoices(businessId ?? '', text, includeBundles),
    enabled: Boolean(businessId),
    staleTime: 5 * MINUTE_MS,
  });
}

async function fetchChoices(businessId: string, text: string, includeBundles: boolean) {
  const matching = containing(text, 'name');
  const [materials, products, services, bundles] = await Promise.all([
    supabase
      .from('materials')
      .select('id, name, unit_cost, retail_price, tax_rate_id')
      .match({ business_id: businessId, is_active: true })
      .or(matching)
      .order('name')
      .limit(MOST_OF_A_KIND)
      .then(dataOf),
    supabase
      .from('products')
      .select('id, name, unit_price, tax_rate_id')
      .match({ business_id: businessId, is_active: true })
      .or(matching)
      .order('name')
      .limit(MOST_OF_A_KIND)
      .then(dataOf),
    supabase
      .from('services')
      .select('id, name, default_price, tax_rate_id')
      .match({ business_id: businessId, is_active: true })
      .or(matching)
      .order('name')
      .limit(MOST_OF_A_KIND)
      .then(dataOf),
    includeBundles
      ? supabase
          .from('bundles')
          .select('id, name, customer_facing_description, items')
          .match({ business_id: businessId, is_active: true })
          .or(matching)
          .order('name')
          .limit(MOST_OF_A_KIND)
          .then(dataOf)
      : [],
  ]);

  const choices: CatalogueChoice[] = [
    ...materials.map(({ id, name, unit_cost, retail_price, tax_rate_id }) => ({
      kind: 'material' as const,
      id,
      name,
      unitPrice: materialSellPrice(retail_price, unit_cost),
      taxRateId: tax_rate_id,
    })),
    ...products.map(({ id, name, unit_price, tax_rate_id }) => ({
      kind: 'product' as const,
      id,
      name,
      unitPrice: Number(unit_price ?? 0),
      taxRateId: tax_rate_id,
    })),
    ...services.map(({ id, name, default_price, tax_rate_id }) => ({
      kind: 'service' as const,
      id,
      name,
      unitPrice: Number(default_price ?? 0),
      taxRateId: tax_rate_id,
    })),
    ...bundles.map(({ id, name, customer_facing_description, items }) => ({
      kind: 'bundle' as const,
      id,
      name: customer_facing_description || name,
      unitPrice: bundlePrice(items),
      taxRateId: null,
    })),
  ];
  return choices.sort((a, b) => a.name.localeCompare(b.name));
}

interface PricedItem {
  quantity: number;
  /** In major units. */
  unitPrice: number;
}

/** The sum of what is in a bundle, in major units; `items` as the service stores them. */
export function bundlePrice(items: unknown): number {
  const list: PricedItem[] = Array.isArray(items) ? items : [];
  const sum = list.reduce((total, { quantity, unitPrice }) => total + quantity * unitPrice, 0);
  // Three at 1.10 are 3.30, not 3.3000000000000003.
  return Number(sum.toPrecision(12));
}
