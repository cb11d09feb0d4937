import type { MessageKey } from '@/i18n';
import { roundToCent } from '../money';

export const PAYMENT_METHODS = [
  'cash',
  'card',
  'bank_transfer',
  'direct_debit',
  'cheque',
  'online',
  'other',
] as const;

export type PaymentMethod = (typeof PAYMENT_METHODS)[number];

/** Money received, given back or taken back, or a credit note that settles a part without money. */
export interface PaymentLedgerEntry {
  kind: string;
  /** Major units, positive whatever the kind. */
  amount: number;
}

/** Reads a stored method, also under the names that older payments carry. */
export function toPaymentMethod(value: unknown): PaymentMethod {
  if (value === 'credit_card') return 'card';
  if (value === 'check') return 'cheque';
  return PAYMENT_METHODS.find((method) => method === value) ?? 'other';
}

export function paymentMethodKey(value: unknown): MessageKey {
  return `invoices.paymentMethod.${toPaymentMethod(value)}`;
}

export function reducesBalance(kind: string): boolean {
  return kind === 'refund' || kind === 'reversal';
}

export function signedPaymentAmount(entry: PaymentLedgerEntry): number {
  return reducesBalance(entry.kind) ? -entry.amount : entry.amount;
}

/** What counts as paid; a credit note does. */
export function ledgerPaidTotal(entries: readonly PaymentLedgerEntry[]): number {
  return entries.reduce((total, entry) => total + signedPaymentAmount(entry), 0);
}

/** The money actually kept. */
export function ledgerCashTotal(entries: readonly PaymentLedgerEntry[]): number {
  return ledgerPaidTotal(entries.filter((entry) => entry.kind !== 'credit'));
}

/** Compares exactly: give both amounts in whole cents. */
export function invoiceStatusForPaid(status: string, paid: number, total: number): string {
  if (status === 'draft' || status === 'void') return status;
  if (total > 0 && paid >= total) return 'paid';
  return paid > 0 ? 'partial' : 'sent';
}

/** What can still be given back of one payment, in major units. */
export function refundableAmount(paid: number, refunded: number): number {
  return Math.max(roundToCent(paid - refunded), 0);
}

/** An entry as it is stored. */
export interface StoredLedgerEntry extends PaymentLedgerEntry {
  id: string;
  method: string | null;
  refund_of_payment_id: string | null;
}

/** What can still be given back of each entry of a ledger, by its id: 0 for all but payments. The newest comes first. */
export function refundableAmounts(ledger: readonly StoredLedgerEntry[]): Map<string, number> {
  const taken = new Map<string, number>();
  const takeBack = (id: string, amount: number) => taken.set(id, (taken.get(id) ?? 0) + amount);
  const left = ({ id, kind, amount }: StoredLedgerEntry) =>
    kind === 'payment' ? refundableAmount(amount, taken.get(id) ?? 0) : 0;

  for (const { kind, amount, refund_of_payment_id: of } of ledger) {
    if (of && reducesBalance(kind)) takeBack(of, amount);
  }
  // A bank that takes a payment back doesn't always say which.
  for (const [place, { kind, amount, method, refund_of_payment_id: of }] of ledger.entries()) {
    if (of || kind !== 'reversal') continue;
    const isLike = (one: StoredLedgerEntry) =>
      one.amount === amount && (method === null || one.method === method) && left(one) > 0;
    const payment = ledger.slice(place + 1).find(isLike);
    if (payment) takeBack(payment.id, amount);
  }
  return new Map(ledger.map((entry) => [entry.id, left(entry)]));
}

export interface CreditNoteRequest {
  totalCents: number;
  amountPaidCents: number;
  amountCents: number;
}

export type CreditNoteCheck =
  { ok: true } | { ok: false; reason: 'nothingOwed' | 'tooLarge'; owedCents: number };

export function creditNoteCheck(request: CreditNoteRequest): CreditNoteCheck {
  const owedCents = request.totalCents - request.amountPaidCents;
  if (owedCents <= 0) return { ok: false, reason: 'nothingOwed', owedCents: 0 };
  if (request.amountCents > owedCents) return { ok: false, reason: 'tooLarge', owedCents };
  return { ok: true };
}
