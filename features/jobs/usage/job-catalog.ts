import { useQuery } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { readAll } from '@/data/read-all';
import { useSession } from '@/data/session';
import { MINUTE_MS } from '@/rules';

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

/** The business's materials, products and services, each by name. */
export function useJobCatalog() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['job-catalog', businessId],
    queryFn: () => fetchJobCatalog(businessId ?? ''),
    enabled: Boolean(businessId),
    staleTime: 10 * MINUTE_MS,
  });
}

async function fetchJobCatalog(businessId: string): Promise<JobCatalogItem[]> {
  const [materials, products, services] = await Promise.all([
    readAll(() =>
      supabase
        .from('materials')
        .select('id, name, unit, unit_cost, quantity_on_hand, barcode')
        .eq('business_id', businessId)
        .order('name')
        .order('id'),
    ),
    readAll(() =>
      supabase
        .from('products')
        .select('id, name, cost_price, quantity_on_hand, barcode')
        .eq('business_id', businessId)
        .order('name')
        .order('id'),
    ),
    readAll(() =>
      supabase
        .from('services')
        .select('id, name, default_price')
        .eq('business_id', businessId)
        .eq('is_active', true)
        .order('name')
        .order('id'),
    ),
  ]);
  return [
    ...materials.map(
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
    ...products.map(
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
    ...services.map(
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
  ];
}

/** What a search finds, by name or barcode. */
export function searchCatalog(items: readonly JobCatalogItem[], search: string): readonly JobCatalogItem[] {
  const wanted = search.trim().toLowerCase();
  if (wanted === '') return items;
  return items.filter(({ name, barcode }) =>
    [name, barcode].some((text) => text?.toLowerCase().includes(wanted)),
  );
}

/** The item on which a scanned code, in capitals, stands. */
export const findByBarcode = (items: readonly JobCatalogItem[], code: string): JobCatalogItem | undefined =>
  items.find(({ barcode }) => barcode?.toUpperCase() === code);
