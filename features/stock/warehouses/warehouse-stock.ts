import { useQuery } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { isRowId } from '@/data/operation-ids';
import { readAll } from '@/data/reading/read-all';
import { useSession } from '@/data/session';
import { translateNow } from '@/i18n';
import { roundQuantity } from '@/rules';

export type StockItemType = 'material' | 'product';

/** What lies of one item at one location; always some. */
export interface StockLine {
  /** Tells the line apart from all others of the location. */
  id: string;
  itemType: StockItemType;
  itemId: string;
  name: string;
  sku: string | null;
  /** Materials have one, products are counted. */
  unit: string | null;
  quantityOnHand: number;
}

/** All that lies at a location, by name. */
export function useStockAtLocation(warehouseId: string) {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['stock-at', warehouseId],
    queryFn: () => fetchStockAt(businessId ?? '', warehouseId),
    enabled: Boolean(businessId) && warehouseId !== '',
  });
}

async function fetchStockAt(businessId: string, warehouseId: string): Promise<StockLine[]> {
  if (!isRowId(warehouseId)) return [];
  const here = { business_id: businessId, warehouse_id: warehouseId };
  const [materials, products] = await Promise.all([
    readAll(() =>
      supabase
        .from('material_stock_locations')
        .select('material_id, quantity_on_hand, materials(name, sku, unit)')
        .match(here)
        .gt('quantity_on_hand', 0)
        .order('material_id'),
    ),
    readAll(() =>
      supabase
        .from('product_stock_locations')
        .select('product_id, quantity_on_hand, products(name, sku)')
        .match(here)
        .gt('quantity_on_hand', 0)
        .order('product_id'),
    ),
  ]);
  const lines = [
    ...materials.map((row) =>
      toLine('material', row.material_id, row.quantity_on_hand, row.materials, row.materials?.unit),
    ),
    ...products.map((row) => toLine('product', row.product_id, row.quantity_on_hand, row.products)),
  ];
  return inNameOrder(lines);
}

/** As a dictionary has them. A phone takes seconds to compare thousands of names letter by letter for that. */
function inNameOrder(lines: StockLine[]): StockLine[] {
  const keyed = lines.map((line) => {
    const letters = line.name.normalize('NFD').replace(/[\u0300-\u036f]/g, '');
    return { line, key: letters.toLowerCase() };
  });
  keyed.sort((one, other) => (one.key < other.key ? -1 : one.key > other.key ? 1 : 0));
  return keyed.map(({ line }) => line);
}

function toLine(
  itemType: StockItemType,
  itemId: string,
  quantity: number,
  item: { name: string; sku: string | null } | null,
  unit?: string | null,
): StockLine {
  return {
    id: `${itemType}:${itemId}`,
    itemType,
    itemId,
    name: item?.name ?? translateNow(`priceBook.type.${itemType}`),
    sku: item?.sku ?? null,
    unit: unit || null,
    quantityOnHand: Number(quantity),
  };
}

export interface StockSummary {
  /** How many different items lie there. */
  items: number;
  /** All their quantities together. */
  units: number;
}

/** How much lies where, by location; one that is empty is not in it. */
export function useStockSummaries() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['warehouse-summaries', businessId],
    queryFn: () => fetchSummaries(businessId ?? ''),
    enabled: Boolean(businessId),
  });
}

async function fetchSummaries(businessId: string): Promise<Map<string, StockSummary>> {
  const [materials, products] = await Promise.all([
    readAll(() =>
      supabase
        .from('material_stock_locations')
        .select('warehouse_id, quantity_on_hand')
        .eq('business_id', businessId)
        .gt('quantity_on_hand', 0)
        .order('warehouse_id')
        .order('material_id'),
    ),
    readAll(() =>
      supabase
        .from('product_stock_locations')
        .select('warehouse_id, quantity_on_hand')
        .eq('business_id', businessId)
        .gt('quantity_on_hand', 0)
        .order('warehouse_id')
        .order('product_id'),
    ),
  ]);
  const summaries = new Map<string, StockSummary>();
  for (const { warehouse_id: id, quantity_on_hand: quantity } of [...materials, ...products]) {
    const { items, units } = summaries.get(id) ?? { items: 0, units: 0 };
    summaries.set(id, { items: items + 1, units: roundQuantity(units + Number(quantity)) });
  }
  return summaries;
}
