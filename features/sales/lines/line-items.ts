import { amountText, isUnclearAmount, type LineItem, treatmentChargesTax } from '@/rules';
import type { BusinessTax, TaxRate } from '../business-tax';
import type { CatalogueChoice } from '../line-item-catalogue';
import type { TaxTreatment } from './tax-treatment';

/** A priced line while it is edited: its numbers are what the member typed. */
export interface EditableLineItem {
  description: string;
  quantity: string;
  /** In major units. */
  unitPrice: string;
  taxable: boolean;
  /** A fraction. */
  taxRate?: number;
  taxRateId?: string;
  bundleId?: string;
  /** An estimate's choices pass through the editor unseen. */
  optional?: boolean;
  optionGroup?: string;
  /** Tells the lines apart while others come and go. */
  row?: number;
}

export type EditableLines = readonly EditableLineItem[];

export const EMPTY_LINE_ITEM: EditableLineItem = {
  description: '',
  quantity: '1',
  unitPrice: '',
  taxable: true,
};

export const rowOf = ({ row }: EditableLineItem): number => row ?? 0;

const isBlank = ({ description, unitPrice }: EditableLineItem) => `${description}${unitPrice}`.trim() === '';

/** The number in a text, 0 for anything else. Whoever sends it asks `isUnclearAmount` first. */
export function toAmount(text: string): number {
  const amount = Number(text.replace(',', '.').replace('−', '-'));
  return Number.isFinite(amount) ? amount : 0;
}

/** Whether a number is typed somewhere that can't be read; it is marked, and keeps the document from being sent. */
export const hasUnclearLine = (items: EditableLines): boolean =>
  items.some(({ quantity, unitPrice }) =>
    [quantity, unitPrice].some((text) => isUnclearAmount(text, { fine: true })),
  );

/** Whether the typed discount can be taken off. One below zero would make the work dearer. */
export const isDiscount = (typed: string): boolean => !isUnclearAmount(typed) && toAmount(typed) >= 0;

/** Stored lines for the editor, which always has one to begin with. */
export function toEditableItems(lines: readonly LineItem[]): EditableLineItem[] {
  if (lines.length === 0) return [EMPTY_LINE_ITEM];
  return lines.map((line, row) => ({
    description: line.description,
    quantity: amountText(line.quantity),
    unitPrice: amountText(line.unitPrice),
    taxable: line.taxable,
    taxRate: line.taxRate ?? undefined,
    taxRateId: line.taxRateId || undefined,
    bundleId: line.bundleId || undefined,
    optional: line.optional || undefined,
    optionGroup: line.optionGroup || undefined,
    row,
  }));
}

/** The lines that say what they are, as the service takes them. */
export function toSubmittableItems(items: EditableLines): LineItem[] {
  return items
    .filter(({ description }) => description.trim() !== '')
    .map(({ row: _, ...line }) => ({
      ...line,
      description: line.description.trim(),
      quantity: toAmount(line.quantity),
      unitPrice: toAmount(line.unitPrice),
    }));
}

const defaultRate = (rates: readonly TaxRate[]): TaxRate | undefined =>
  rates.find(({ isDefault }) => isDefault) ?? rates[0];

/** The kind of a taxable line's tax. */
export const rateOf = (
  { taxRateId }: Pick<LineItem, 'taxRateId'>,
  rates: readonly TaxRate[],
): TaxRate | undefined => rates.find(({ id }) => id === taxRateId) ?? defaultRate(rates);

/** Nothing is charged until the business is known to be registered. */
export const isTaxCharged = (tax: BusinessTax | undefined, treatment: TaxTreatment): boolean =>
  tax?.registered === true && treatmentChargesTax(treatment);

/**
 * The lines with which a document is totalled and sent, the same for both: each names the rate that it is charged
 * at. One without a rate of its own gets today's rate of its kind, or the business's usual one.
 */
export function chargedLines(
  items: EditableLines,
  tax: BusinessTax | undefined,
  treatment: TaxTreatment,
): LineItem[] {
  const lines = toSubmittableItems(items);
  if (!tax || !isTaxCharged(tax, treatment)) return lines.map((line) => ({ ...line, taxRate: 0 }));
  return lines.map((line) => {
    const rate = line.taxable && typeof line.taxRate !== 'number' && rateOf(line, tax.rates);
    return rate ? { ...line, taxRate: rate.rate, taxRateId: rate.id } : line;
  });
}

/** Lines of another day for a new document: they keep the kind of their tax, not its height. */
export const withoutOldRates = (lines: readonly LineItem[]): LineItem[] =>
  lines.map((line) => (line.taxable ? { ...line, taxRate: undefined } : line));

/** Puts lines at the end of the others, in place of those that are still blank. */
export function appendLines(items: EditableLines, added: EditableLines): EditableLineItem[] {
  const first = Math.max(...items.map(rowOf), 0) + 1;
  return [
    ...items.filter((item) => !isBlank(item)),
    ...added.map((item, place) => ({ ...item, row: first + place })),
  ];
}

export const appendBlankLine = (items: EditableLines): EditableLineItem[] => [
  ...items,
  { ...EMPTY_LINE_ITEM, row: Math.max(...items.map(rowOf), 0) + 1 },
];

/** A line names the kind of its tax; what that comes to is known on the day it is sent. */
const taxOf = (rate: TaxRate | undefined) => ({ taxRate: undefined, taxRateId: rate?.id });

export function lineFromCatalogue(choice: CatalogueChoice, rates: readonly TaxRate[]): EditableLineItem {
  return {
    description: choice.name,
    quantity: '1',
    unitPrice: amountText(choice.unitPrice),
    taxable: true,
    ...taxOf(rates.find(({ id }) => id === choice.taxRateId) ?? defaultRate(rates)),
    bundleId: choice.kind === 'bundle' ? choice.id : undefined,
  };
}

/** One tap on a line's tax goes on to the next of the business's rates, and from the last to none. */
export function nextTax(item: EditableLineItem, rates: readonly TaxRate[]): Partial<EditableLineItem> {
  if (rates.length === 0) return { taxable: !item.taxable };
  const own = item.taxRateId ?? defaultRate(rates)?.id;
  const place = item.taxable ? rates.findIndex(({ id }) => id === own) + 1 : 0;
  const next = rates[place];
  return { taxable: next !== undefined, ...taxOf(next) };
}
