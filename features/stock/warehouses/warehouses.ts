import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiPatch, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { idsOf, supabase } from '@/data/backend';
import { readAll } from '@/data/reading/read-all';
import { forgetDraftsOn } from '@/data/sending/draft-store';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { MINUTE_MS } from '@/rules';
import type { StockItemType } from './warehouse-stock';

/** A place where stock lies: a fixed store, or a van. */
export interface Warehouse {
  id: string;
  name: string;
  isDefault: boolean;
  /** The van whose stock this is; null for a fixed store. */
  vehicleId: string | null;
  /** Where a van loads from; null means the default location. */
  parentWarehouseId: string | null;
}

/** All locations of the business: the default one, then the others by name. */
export function useWarehouses() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['warehouses', businessId],
    queryFn: () => fetchWarehouses(businessId ?? ''),
    enabled: Boolean(businessId),
    staleTime: 5 * MINUTE_MS,
  });
}

async function fetchWarehouses(businessId: string): Promise<Warehouse[]> {
  const rows = await readAll(() =>
    supabase
      .from('warehouses')
      .select('id, name, is_default, vehicle_id, parent_warehouse_id')
      .eq('business_id', businessId)
      .order('is_default', { ascending: false })
      .order('name')
      .order('id'),
  );
  return rows.map((row) => ({
    id: row.id,
    name: row.name,
    isDefault: row.is_default,
    vehicleId: row.vehicle_id,
    parentWarehouseId: row.parent_warehouse_id,
  }));
}

/** The place that a van loads from. */
export const baseOf = (van: Warehouse, all: readonly Warehouse[]): Warehouse | undefined =>
  all.find(({ id, isDefault }) => (van.parentWarehouseId ? id === van.parentWarehouseId : isDefault));

export interface WarehouseInput {
  name: string;
  /** All the vans that load from here, and no others. */
  vehicleIds: string[];
}

export const useCreateWarehouse = () =>
  useWrite({
    changes: 'warehouse',
    write: (warehouse: WarehouseInput) => apiPost('/api/mobile/warehouses', warehouse),
    place: 'new-warehouse',
    once: { find: ({ name }) => findWarehouseIds(name), answer: () => null },
  });

async function findWarehouseIds(name: string): Promise<string[]> {
  return supabase.from('warehouses').select('id').eq('name', name).then(idsOf);
}

export const useRenameWarehouse = (id: string) =>
  useWrite({
    changes: 'warehouse',
    place: `location:${id}`,
    write: (warehouse: WarehouseInput) => apiPatch(pathOf(id), warehouse),
  });

export const useDeleteWarehouse = (id: string) =>
  useWrite({
    changes: 'warehouse',
    async write() {
      await apiDelete(pathOf(id));
      forgetDraftsOn(id);
    },
  });

export interface StockMoveInput {
  itemType: StockItemType;
  itemId: string;
  toWarehouseId: string;
  quantity: number;
  /** What the member saw there. */
  availableAtSource: number;
  note?: string;
}

/** Moves some of one item from the location to another. */
export const useMoveStock = (id: string, itemId: string) =>
  useWrite({
    changes: 'warehouse',
    place: `stock-move:${itemId}:${id}`,
    write: (move: StockMoveInput) => apiPost(`${pathOf(id)}/move`, move),
  });

const pathOf = (id: string) => `/api/mobile/warehouses/${pathId(id)}`;
