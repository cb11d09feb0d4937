export interface StockMove {
  fromWarehouseId: string;
  toWarehouseId: string;
  quantity: number;
}

export interface StockTransfer extends StockMove {
  availableAtSource: number | null;
}

/** The stock of one item in one warehouse or van. */
export interface StockLevel {
  warehouseId: string;
  quantityOnHand: number;
}

export type StockTransferProblem =
  'quantity_not_positive' | 'same_location' | 'no_stock_at_source' | 'not_enough_stock';

/** What stands in the transfer's way; null when it may go ahead. */
export function checkStockTransfer(transfer: StockTransfer): StockTransferProblem | null {
  const { quantity, fromWarehouseId, toWarehouseId, availableAtSource } = transfer;
  if (!(quantity > 0)) return 'quantity_not_positive';
  if (fromWarehouseId === toWarehouseId) return 'same_location';
  if (availableAtSource === null || availableAtSource <= 0) return 'no_stock_at_source';
  return availableAtSource < quantity ? 'not_enough_stock' : null;
}

/** The item's levels after the move; a location without a level of the item gets one. */
export function applyStockTransfer<Level extends StockLevel>(
  levels: readonly Level[],
  { fromWarehouseId, toWarehouseId, quantity }: StockMove,
): (Level | StockLevel)[] {
  const moved: (Level | StockLevel)[] = levels.map((level) => ({ ...level }));
  const levelAt = (warehouseId: string) => moved.find((level) => level.warehouseId === warehouseId);
  const source = levelAt(fromWarehouseId);
  if (source) source.quantityOnHand -= quantity;
  const destination = levelAt(toWarehouseId);
  if (destination) destination.quantityOnHand += quantity;
  else moved.push({ warehouseId: toWarehouseId, quantityOnHand: quantity });
  return moved;
}
