/*
 * Holds a supplier's bill against its purchase order. Each side's lines are first grouped by
 * cleaned-up description, then the groups are paired, and each pair or leftover group becomes one
 * result line with its kind and variance. Amounts come in as major units and are compared in whole
 * cents. As each line lands in one group and each billed group in one pair at most, the line
 * variances add up to the total variance.
 */
import { groupBy } from './group-by';
import { roundHalfUp, toCents } from './money';
import { roundQuantity } from './typed-amount';

/** A line of a purchase order or of the supplier's bill for it; a free-text line names no material. */
export interface PurchaseOrderLine {
  materialId?: string | null;
  description: string;
  quantity: number;
  /** Major units. */
  unitCost: number;
}

export interface MatchedAmounts {
  quantity: number;
  /**
   * In major units; for several lines together it is their average.
   */
  unitCost: number;
  totalCents: number;
}

export interface SupplierInvoiceMatchLine {
  materialId: string | null;
  description: string;
  /**
   * Null when the bill has something that the order lacks.
   */
  ordered: MatchedAmounts | null;
  /**
   * Null when nothing on the bill answers to the ordered group.
   */
  billed: MatchedAmounts | null;
  /**
   * Billed minus ordered, so a positive figure means that the supplier asks for more.
   */
  varianceCents: number;
  kind: 'matched' | 'price' | 'quantity' | 'both' | 'not_billed' | 'not_ordered';
}

export interface SupplierInvoiceMatch {
  lines: SupplierInvoiceMatchLine[];
  orderedTotalCents: number;
  billedTotalCents: number;
  varianceCents: number;
  hasVariance: boolean;
}

/** The lines of one side that say the same thing, added up. */
interface LineGroup extends MatchedAmounts {
  key: string;
  /** The first of them, which stands for all. */
  line: Pick<SupplierInvoiceMatchLine, 'materialId' | 'description'>;
  /** The first material that any of them names. */
  materialId: string | null;
}

/**
 * Multiplies before it rounds, so parts of a cent in the unit cost count: 1000 pieces at 0.004
 * make 400 cents.
 */
export const lineCents = (line: PurchaseOrderLine) => toCents(line.quantity * line.unitCost);

/** Each line is rounded by itself, as on paper. */
export const totalCentsOf = (lines: readonly PurchaseOrderLine[]) =>
  lines.reduce((total, line) => total + lineCents(line), 0);

function groupLines(lines: readonly PurchaseOrderLine[]): LineGroup[] {
  // "Ball  Valve" and " ball valve" both get the key "ball valve".
  const groups = groupBy(lines, (line) => line.description.trim().toLowerCase().replace(/\s+/g, ' '));
  return [...groups].map(([key, same]) => {
    // Rounded here because the quantities are later compared with ===, which the noise of a
    // floating-point sum would upset.
    const quantity = roundQuantity(same.reduce((total, line) => total + line.quantity, 0));
    // The average cost is worked out from this total and kept to four decimals: 1 at 1.00 and 2 at
    // 2.00 make 500 cents for 3, so 1.6667. A quantity of 0 gets a cost of 0 instead of a division
    // by zero.
    const totalCents = totalCentsOf(same);
    return {
      key,
      line: { materialId: same[0]?.materialId ?? null, description: same[0]?.description ?? '' },
      materialId: same.find((line) => line.materialId != null)?.materialId ?? null,
      quantity,
      unitCost: quantity === 0 ? 0 : roundHalfUp((totalCents / quantity) * 100) / 10_000,
      totalCents,
    };
  });
}

/** Finds each ordered group's counterpart: by its description, else by its material. */
function pairGroups(ordered: readonly LineGroup[], billed: readonly LineGroup[]) {
  const billedByKey = new Map(billed.map((group) => [group.key, group]));
  const pairs = new Map<LineGroup, LineGroup>();
  for (const group of ordered) {
    const counterpart = billedByKey.get(group.key);
    if (counterpart) pairs.set(group, counterpart);
  }
  // The description pass must be complete before this, so that a match by material cannot take a
  // group that another one matches by description.
  const taken = new Set(pairs.values());
  // When several groups left over share a material, the last one stands in the map.
  const billedByMaterial = new Map(
    billed.filter((group) => !taken.has(group)).map((group) => [group.materialId, group]),
  );
  for (const group of ordered) {
    const counterpart = group.materialId ? billedByMaterial.get(group.materialId) : undefined;
    // Two ordered groups may name the same material; the first takes the counterpart and the
    // second goes without.
    if (!counterpart || pairs.has(group) || taken.has(counterpart)) continue;
    pairs.set(group, counterpart);
    taken.add(counterpart);
  }
  return pairs;
}

function compareGroups(ordered: LineGroup, billed: LineGroup): SupplierInvoiceMatchLine['kind'] {
  const sameQuantity = ordered.quantity === billed.quantity;
  const samePrice = ordered.unitCost === billed.unitCost;
  if (sameQuantity) return samePrice ? 'matched' : 'price';
  return samePrice ? 'quantity' : 'both';
}

const amountsOf = ({ quantity, unitCost, totalCents }: LineGroup): MatchedAmounts => ({
  quantity,
  unitCost,
  totalCents,
});

/** Compares a supplier's bill with the purchase order that it settles. */
export function matchSupplierInvoice(
  orderedLines: readonly PurchaseOrderLine[],
  billedLines: readonly PurchaseOrderLine[],
): SupplierInvoiceMatch {
  const ordered = groupLines(orderedLines);
  const billed = groupLines(billedLines);
  const pairs = pairGroups(ordered, billed);
  // Groups are told apart by identity, so this works only with the very objects that were paired.
  const taken = new Set(pairs.values());

  const lines = ordered.map((group): SupplierInvoiceMatchLine => {
    const counterpart = pairs.get(group);
    return {
      ...group.line,
      ordered: amountsOf(group),
      billed: counterpart ? amountsOf(counterpart) : null,
      varianceCents: (counterpart?.totalCents ?? 0) - group.totalCents,
      kind: counterpart ? compareGroups(group, counterpart) : 'not_billed',
    };
  });
  // What is left on the bill follows after all the ordered lines.
  for (const group of billed) {
    if (taken.has(group)) continue;
    lines.push({
      ...group.line,
      ordered: null,
      billed: amountsOf(group),
      varianceCents: group.totalCents,
      kind: 'not_ordered',
    });
  }

  const orderedTotalCents = totalCentsOf(orderedLines);
  const billedTotalCents = totalCentsOf(billedLines);
  return {
    lines,
    orderedTotalCents,
    billedTotalCents,
    varianceCents: billedTotalCents - orderedTotalCents,
    hasVariance: lines.some((line) => line.kind !== 'matched'),
  };
}

/** How far a bill's own stated total lies above its lines and tax. */
export function statedTotalVarianceCents(
  lines: readonly PurchaseOrderLine[],
  statedTotal: number,
  statedTax?: number | null,
): number {
  // Positive when the bill states too much: 130 stated with 20 tax and lines of 105 gives 500
  // cents.
  return toCents(statedTotal) - toCents(statedTax ?? 0) - totalCentsOf(lines);
}
