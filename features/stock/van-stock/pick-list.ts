import { type QueryKey, useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { apiGet } from '@/data/api';
import { roundQuantity } from '@/rules';
import type { StockItemType } from '../warehouses/warehouse-stock';

/** A view of a member's list of what goes from one location to another. */
export interface PickScope {
  fromWarehouseId: string;
  toWarehouseId: string;
  /** Absent when everything is shown. */
  search?: string;
  limit: number;
  offset: number;
}

/** Something that lies at the source, with what the member and others have put aside of it. */
export interface PickLine {
  itemType: StockItemType;
  itemId: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  unit: string | null;
  onHandAtSource: number;
  heldByOthers: number;
  atDestination: number;
  myQuantity: number;
  /** Null while nothing is put aside. */
  myHoldId: string | null;
  /** The member has it in hand. */
  picked: boolean;
}

export interface PickPage {
  rows: PickLine[];
  /** On all pages together. */
  totalCount: number;
}

/** So much the member may put aside, with what they have already. */
export const availableOf = ({ onHandAtSource, heldByOthers }: PickLine): number =>
  Math.max(roundQuantity(onHandAtSource - heldByOthers), 0);

export const PICK_PAGE_SIZE = 20;

const PICK_REFRESH_MS = 15_000;

export const pickableKey = (scope: PickScope): QueryKey => ['pickable', scope];

/** The page of the view, read again and again while it is shown: others take from the same shelves. */
export function usePickableStock(scope: PickScope) {
  const inFront = useIsFocused();
  return useQuery({
    queryKey: pickableKey(scope),
    queryFn: () => fetchPickable(scope),
    staleTime: 0,
    refetchInterval: inFront && PICK_REFRESH_MS,
  });
}

export function fetchPickable(scope: PickScope): Promise<PickPage> {
  const { fromWarehouseId, toWarehouseId, limit, offset, search } = scope;
  const query = new URLSearchParams({
    from: fromWarehouseId,
    to: toWarehouseId,
    limit: String(limit),
    offset: String(offset),
    ...(search && { search }),
  });
  return apiGet(`/api/mobile/van-stock?${query}`);
}
