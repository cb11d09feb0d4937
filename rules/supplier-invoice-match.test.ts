/*
 * Checks how order lines and bill lines are grouped, paired and compared, and how a bill's stated
 * total is held against its lines.
 */
import { expect, test } from 'vitest';
import {
  matchSupplierInvoice,
  type PurchaseOrderLine,
  statedTotalVarianceCents,
} from './supplier-invoice-match';

const line = (
  description: string,
  quantity: number,
  unitCost: number,
  materialId?: string,
): PurchaseOrderLine => ({
  description,
  quantity,
  unitCost,
  materialId,
});
const valve = line('Valve', 10, 2.5);

// Each expected text is a line's kind and its variance in cents, billed minus ordered. For "both"
// that is 12 × 2.75 − 10 × 2.5 = 8.00, so 800. The metre case needs the rounded sum, because 0.1 +
// 0.2 is not exactly 0.3 in floating point.
test.each([
  ['the same', [valve], [line(' VALVE ', 10, 2.5)], ['matched 0']],
  ['dearer', [valve], [line('Valve', 10, 2.75)], ['price 250']],
  ['more', [valve], [line('Valve', 12, 2.5)], ['quantity 500']],
  ['both', [valve], [line('Valve', 12, 2.75)], ['both 800']],
  ['two order lines of one thing', [line('Valve', 4, 2.5), line('valve', 6, 2.5)], [valve], ['matched 0']],
  [
    'parts of a metre',
    [line('Pipe', 0.1, 10), line('Pipe', 0.2, 10)],
    [line('Pipe', 0.3, 10)],
    ['matched 0'],
  ],
  ['no bill lines', [valve], [], ['not_billed -2500']],
  ['nothing at all', [], [], []],
  ['other words', [valve], [line('Ball valve', 10, 2.5)], ['not_billed -2500', 'not_ordered 2500']],
  [
    'other words, same material',
    [line('Valve', 10, 2.5, 'm1')],
    [line('Ball valve', 10, 2.5, 'm1')],
    ['matched 0'],
  ],
])('order and bill: %s', (_case, ordered, billed, expected) => {
  const match = matchSupplierInvoice(ordered, billed);
  expect(match.lines.map(({ kind, varianceCents }) => `${kind} ${varianceCents}`)).toEqual(expected);
  // "Other words" has line variances of −2500 and 2500, which cancel out, yet it must still report
  // a variance.
  expect(match.hasVariance).toBe(expected.some((kind) => !kind.startsWith('matched')));
  expect(match.varianceCents).toBe(match.billedTotalCents - match.orderedTotalCents);
});

test("a line is told as the order's first of its kind", () => {
  // Case and double spaces do not part these two. The first names no material, so the result shows
  // null although the second has "m1".
  const ordered = [line('Ball  Valve', 0, 2), line('ball valve', 0, 2, 'm1')];
  expect(matchSupplierInvoice(ordered, [line('ball valve', 3, 1)]).lines).toEqual([
    {
      materialId: null,
      description: 'Ball  Valve',
      ordered: { quantity: 0, unitCost: 0, totalCents: 0 },
      billed: { quantity: 3, unitCost: 1, totalCents: 300 },
      varianceCents: 300,
      kind: 'both',
    },
  ]);
});

test("a bill's own total against its lines", () => {
  expect(statedTotalVarianceCents([line('Valve', 40, 2.5)], 120, 20)).toBe(0);
  // 121 − 20 − 100 leaves 1.00, which is 100 cents.
  expect(statedTotalVarianceCents([line('Valve', 40, 2.5)], 121, 20)).toBe(100);
  expect(statedTotalVarianceCents([line('Valve', 40, 2.5)], 100, null)).toBe(0);
});
