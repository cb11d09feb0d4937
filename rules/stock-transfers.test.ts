/*
 * Checks the verdict on a stock transfer and the levels that result from one.
 */
import { expect, test } from 'vitest';
import { applyStockTransfer, checkStockTransfer } from './stock-transfers';

// The first problem found is the one told: quantity, same place, empty source, short source. NaN
// fails every comparison and so counts as not positive; moving all 3 of 3 is allowed.
test.each([
  [0, 'van', 5, 'quantity_not_positive'],
  [Number.NaN, 'van', 5, 'quantity_not_positive'],
  [1, 'van', 5, 'same_location'],
  [1, 'depot', null, 'no_stock_at_source'],
  [4, 'depot', 3, 'not_enough_stock'],
  [3, 'depot', 3, null],
])('%d from van to %s with %s there: %s', (quantity, toWarehouseId, availableAtSource, problem) => {
  const transfer = { quantity, fromWarehouseId: 'van', toWarehouseId, availableAtSource };
  expect(checkStockTransfer(transfer)).toBe(problem);
});

test('a move leaves the given levels alone and adds a missing one', () => {
  const levels = [{ warehouseId: 'van', quantityOnHand: 5, bin: 'A1' }];
  const moved = applyStockTransfer(levels, { fromWarehouseId: 'van', toWarehouseId: 'depot', quantity: 2 });
  expect(moved).toEqual([
    { warehouseId: 'van', quantityOnHand: 3, bin: 'A1' },
    { warehouseId: 'depot', quantityOnHand: 2 },
  ]);
  // The source level must be changed on a copy.
  expect(levels[0]?.quantityOnHand).toBe(5);
});
