import {
  addMinutes,
  invoiceDueAt,
  invoiceStatusForPaid,
  invoiceTotalsToFreeze,
  isInvoiceOverdue,
  type LineItem,
  ledgerPaidTotal,
  type PaymentMethod,
  roundToCent,
  toCents,
} from '@/rules';
import { INVOICE_STATUSES } from '@/rules/statuses';
import { PAYMENT_TERM_DAYS } from '../api/sales-documents';
import type { NewRow } from '../rows';
import type { Calendar } from './calendar';
import { namedId } from './seeded';

/** The same fields as a type of its own: JSON columns take no interface. */
export type Line = Pick<LineItem, keyof LineItem>;

export interface Payment {
  kind: 'payment' | 'refund' | 'credit' | 'reversal';
  amount: number;
  method?: PaymentMethod;
  /** Minutes after the invoice was sent. */
  after: number;
  reference?: string;
  notes?: string;
}

interface Invoice {
  id: string;
  business_id: string;
  number: number;
  customer_id: string;
  job_id?: string;
  line_items: Line[];
  discount?: number;
  tax_treatment?: 'standard' | 'reverse_charge';
  created_at: string;
}

export function draftInvoice(invoice: Invoice): NewRow<'invoices'> {
  return { discount: 0, tax_rate: 0, tax_treatment: 'standard', ...invoice, status: 'draft', amount_paid: 0 };
}

/** An invoice that has gone out, with its payments: totals, paid amount and status agree with one another. */
export function sentInvoice(invoice: Invoice, calendar: Calendar, paymentsOf: (total: number) => Payment[]) {
  const draft = draftInvoice(invoice);
  const totals = invoiceTotalsToFreeze({
    status: 'draft',
    line_items: invoice.line_items,
    discount: draft.discount ?? 0,
    tax_rate: draft.tax_rate ?? 0,
    tax_treatment: draft.tax_treatment ?? null,
    subtotal_cents: null,
    tax_cents: null,
    total_cents: null,
  });
  const ledger = paymentsOf(totals.total_cents / 100)
    .filter(({ after }) => addMinutes(invoice.created_at, after) < calendar.ago(0))
    .map((payment) => ({ ...payment, amount: roundToCent(payment.amount) }));
  const paid = roundToCent(ledgerPaidTotal(ledger));
  const dueAt = invoiceDueAt(invoice.created_at, PAYMENT_TERM_DAYS, calendar.zone);
  const settled = invoiceStatusForPaid('sent', toCents(paid), totals.total_cents);
  const status = settled === 'sent' && isInvoiceOverdue({ status: settled, dueAt }) ? 'overdue' : settled;
  return {
    invoice: {
      ...draft,
      ...totals,
      status: INVOICE_STATUSES.find((known) => known === status),
      due_at: dueAt,
      amount_paid: paid,
    },
    payments: ledger.map(({ after, ...payment }, place) => ({
      id: namedId(invoice.id, 'payment', place),
      invoice_id: invoice.id,
      ...payment,
      paid_at: addMinutes(invoice.created_at, after),
      refund_of_payment_id: payment.kind === 'refund' ? namedId(invoice.id, 'payment', place - 1) : null,
      stripe_payment_intent_id: payment.method === 'online' ? `pi_sample_${invoice.number}` : null,
    })),
  };
}
