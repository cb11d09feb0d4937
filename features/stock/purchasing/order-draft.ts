import { useDraft } from '@/data/sending/use-draft';
import { amountText, isUnclearAmount, type PurchaseOrderLine, roundQuantity } from '@/rules';
import { numberIn, oneMore } from '../typed-number';
import type { OrderableMaterial } from './orderable-materials';
import { type NewPurchaseOrder, useCreatePurchaseOrder } from './purchase-orders';

/** A line while its quantity is being typed. */
export type DraftLine = Omit<PurchaseOrderLine, 'quantity'> & {
  quantity: string;
  /** The scanned code of a box, until it is known what is in it: the order waits for that. */
  code?: string;
  /** No material has the code, or several do: the member keeps the line as free text, or removes it. */
  isUnknown?: true;
};

export interface OrderDraft {
  supplierId: string;
  /** Empty for the default location. */
  warehouseId: string;
  lines: readonly DraftLine[];
  notes: string;
}

const NOTHING: OrderDraft = { supplierId: '', warehouseId: '', lines: [], notes: '' };

/** The new order, kept on the phone until it is raised. */
export function useOrderDraft() {
  const create = useCreatePurchaseOrder();
  const draft = useDraft({ place: create.place, initial: NOTHING });
  return {
    order: draft.value,
    edit: (change: Partial<OrderDraft>) => draft.change((now) => ({ ...now, ...change })),
    /** Also what a scan finds is added to the lines as they are by then. */
    editLines: (change: (lines: readonly DraftLine[]) => readonly DraftLine[]) =>
      draft.change((now) => ({ ...now, lines: change(now.lines) })),
    create,
  };
}

export const toOrderLines = (lines: readonly DraftLine[]): PurchaseOrderLine[] =>
  lines.map((line) => ({ ...line, quantity: numberIn(line.quantity) }));

/** One more of the material. */
export function withMaterial(
  lines: readonly DraftLine[],
  { id, name, unitCost }: OrderableMaterial,
): readonly DraftLine[] {
  if (!lines.some(({ materialId }) => materialId === id)) {
    return [...lines, { materialId: id, description: name, quantity: '1', unitCost }];
  }
  return lines.map((line) => (line.materialId === id ? { ...line, quantity: oneMore(line.quantity) } : line));
}

/** A box as it was scanned; the same one again makes it one more. */
export function withCode(lines: readonly DraftLine[], code: string): readonly DraftLine[] {
  if (!lines.some((line) => line.code === code)) {
    return [...lines, { code, description: code, quantity: '1', unitCost: 0 }];
  }
  return lines.map((line) =>
    line.code === code ? { ...line, quantity: oneMore(line.quantity), isUnknown: undefined } : line,
  );
}

/** The box has been looked up: its line is the material's from now on. */
export function withFound(
  lines: readonly DraftLine[],
  code: string,
  material: OrderableMaterial | null,
): readonly DraftLine[] {
  const scanned = lines.find((line) => line.code === code);
  if (!scanned) return lines;
  if (!material) return lines.map((line) => (line === scanned ? { ...line, isUnknown: true } : line));
  const others = lines.filter((line) => line !== scanned);
  const { id: materialId, name: description, unitCost } = material;
  const earlier = others.find((line) => line.materialId === materialId);
  if (!earlier) {
    const found = { materialId, description, quantity: scanned.quantity, unitCost };
    return lines.map((line) => (line === scanned ? found : line));
  }
  const quantity = amountText(roundQuantity(numberIn(earlier.quantity) + numberIn(scanned.quantity)));
  return others.map((line) => (line === earlier ? { ...line, quantity } : line));
}

/** Something that the catalogue doesn't have; a box that was scanned stays where it is. */
export function withFreeText(lines: readonly DraftLine[], description: string): readonly DraftLine[] {
  const scanned = lines.find(({ code }) => code === description);
  const text = { description, quantity: scanned?.quantity ?? '1', unitCost: 0 };
  return scanned ? lines.map((line) => (line === scanned ? text : line)) : [...lines, text];
}

/** The order as the service takes it; null until it is complete and every box and quantity is known. */
export function newOrder({
  supplierId,
  warehouseId,
  lines,
  notes,
}: OrderDraft): Omit<NewPurchaseOrder, 'send'> | null {
  const isUnclear = lines.some(({ code, quantity }) => code || isUnclearAmount(quantity, { fine: true }));
  if (supplierId === '' || lines.length === 0 || isUnclear) return null;
  return {
    supplierId,
    ...(warehouseId && { warehouseId }),
    lineItems: toOrderLines(lines),
    ...(notes.trim() && { notes: notes.trim() }),
  };
}
