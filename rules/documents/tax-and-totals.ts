import { type KeyedMessage, message } from '@/i18n';
import { toCents } from '../money';

/** A priced line of an estimate or invoice, as far as totals read it. Prices are in major units. */
export interface PricedLine {
  quantity: number;
  unitPrice: number;
  taxable: boolean;
  /** A fraction. Unset falls back to the document's rate; 0 is a rate of its own. */
  taxRate?: number | null;
}

export interface LineItem extends PricedLine {
  description: string;
  taxRateId?: string | null;
  bundleId?: string | null;
  optionGroup?: string | null;
  optional?: boolean | null;
}

export interface LineItemTotals {
  subtotalCents: number;
  taxCents: number;
  totalCents: number;
}

/** An estimate or invoice as it is stored, as far as its totals are worked out from it. */
export interface DocumentAmounts<Line extends PricedLine = PricedLine> {
  line_items: readonly Line[] | null;
  discount: number | string | null;
  tax_rate: number | string | null;
  tax_treatment: string | null;
}

export interface InvoiceAmounts extends DocumentAmounts {
  status: string;
  subtotal_cents: number | null;
  tax_cents: number | null;
  total_cents: number | null;
}

/** Twelve significant digits drop the noise of binary fractions: 100.49999999999999 is 100.5 again. */
const withoutNoise = (value: number) => Number(value.toPrecision(12));

function toWholeCents(cents: number): number {
  const exact = withoutNoise(cents);
  return Math.sign(exact) * Math.round(Math.abs(exact)) + 0;
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);

/** What is left of each line's price once the document's discount is spread over all of them. */
const shareAfter = (discount: number, subtotal: number) =>
  subtotal > 0 ? (subtotal - discount) / subtotal : 0;

/** The cent rule: every line is whole cents before it is added, the tax is rounded once. */
export function calculateLineItemTotals(
  lines: readonly PricedLine[],
  discount = 0,
  defaultRate = 0,
): LineItemTotals {
  const lineCents = lines.map((line) => toWholeCents(line.quantity * line.unitPrice * 100));
  const subtotalCents = sum(lineCents);
  const discountCents = Math.min(Math.max(toWholeCents(discount * 100), 0), Math.max(subtotalCents, 0));
  const share = shareAfter(discountCents, subtotalCents);
  const taxes = lines.map((line, index) =>
    line.taxable ? (lineCents[index] ?? 0) * share * (line.taxRate ?? defaultRate) : 0,
  );
  const taxCents = toWholeCents(sum(taxes));
  return { subtotalCents, taxCents, totalCents: subtotalCents - discountCents + taxCents };
}

/** The price, what the discount takes off it and the tax of each line, in major units before any rounding. */
export function unroundedAmounts(lines: readonly PricedLine[], discount: number, defaultRate: number) {
  const subtotal = sum(lines.map((line) => line.quantity * line.unitPrice));
  const taken = Math.min(Math.max(discount, 0), subtotal);
  const share = shareAfter(taken, subtotal);
  const taxes = lines.map((line) =>
    line.taxable ? line.quantity * line.unitPrice * share * (line.taxRate ?? defaultRate) : 0,
  );
  return { subtotal, taken, taxes };
}

/** How invoices were totalled before their totals were stored; those already sent must keep their figures. */
export function legacyLineItemTotals(
  lines: readonly PricedLine[],
  discount = 0,
  defaultRate = 0,
): LineItemTotals {
  const { subtotal, taken, taxes } = unroundedAmounts(lines, discount, defaultRate);
  const tax = sum(taxes);
  return {
    subtotalCents: toCents(subtotal),
    taxCents: toCents(tax),
    totalCents: toCents(subtotal - taken + tax),
  };
}

export function treatmentChargesTax(treatment: string): boolean {
  return treatment === 'standard';
}

/** The sentence that a document without tax must carry; null when tax is charged. */
export function taxTreatmentLegend(treatment: string): KeyedMessage | null | undefined {
  switch (treatment) {
    case 'standard':
      return null;
    case 'reverse_charge':
      return message('errors.vat.reverseCharge');
    case 'zero':
      return message('errors.vat.zeroRated');
    case 'exempt':
      return message('errors.vat.exempt');
  }
}

/** What the totals are worked out from, with every rate at 0 when the treatment charges no tax. */
export function totalArguments<Line extends PricedLine>(
  document: DocumentAmounts<Line>,
): [lines: Line[], discount: number, defaultRate: number] {
  const charged = treatmentChargesTax(document.tax_treatment ?? 'standard');
  const lines = (document.line_items ?? []).map((line) => (charged ? line : { ...line, taxRate: 0 }));
  return [lines, Number(document.discount ?? 0), charged ? Number(document.tax_rate ?? 0) : 0];
}

/** Stored totals stand, whatever the lines would give today. */
export function invoiceTotals(invoice: InvoiceAmounts): LineItemTotals {
  const { subtotal_cents: subtotalCents, tax_cents: taxCents, total_cents: totalCents } = invoice;
  if (subtotalCents != null && taxCents != null && totalCents != null) {
    return { subtotalCents, taxCents, totalCents };
  }
  const rule = invoice.status === 'draft' ? calculateLineItemTotals : legacyLineItemTotals;
  return rule(...totalArguments(invoice));
}

/** The totals that are written into an invoice when it is issued. */
export function invoiceTotalsToFreeze(invoice: InvoiceAmounts) {
  const { subtotalCents, taxCents, totalCents } = calculateLineItemTotals(...totalArguments(invoice));
  return { subtotal_cents: subtotalCents, tax_cents: taxCents, total_cents: totalCents };
}
