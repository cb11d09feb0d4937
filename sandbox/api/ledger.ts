/*
 * Records payments, refunds and credit notes as entries in an invoice's ledger. Each route checks
 * its body and hands onLedger a function that builds the entry; onLedger finds the invoice, runs
 * that function and stores the result, all in one transaction. addToLedger then works out the
 * invoice's paid amount and status afresh from all its entries, so the ledger is the source and
 * the invoice's columns follow it.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import {
  creditNoteCheck,
  formatCurrency,
  invoiceStatusForPaid,
  invoiceTotals,
  ledgerPaidTotal,
  PAYMENT_METHODS,
  type PaymentLedgerEntry,
  refundableAmounts,
  roundToCent,
  type StoredLedgerEntry,
  toCents,
} from '@/rules';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import { findInvoice, type InvoiceRow } from './invoices';
import { badRequest, Refusal } from './refusal';

/** What is paid, given back and written off. */
export const ledgerRoutes: Route[] = [
  ['POST', '/invoices/:invoiceId/payments', 'payments:process', recordPayment],
  ['POST', '/invoices/:invoiceId/payments/:paymentId/refund', 'payments:process', refundPayment],
  ['POST', '/invoices/:invoiceId/credit-notes', 'payments:process', issueCreditNote],
];

/**
 * Rounding comes before the checks for a positive amount, so 0.004 turns into 0 and is refused.
 */
const amount = z.number().transform(roundToCent);

async function recordPayment(call: MemberCall) {
  const payment = await readBody(
    call,
    z.object({ amount, method: z.enum(PAYMENT_METHODS), reference: z.string().optional() }),
  );
  if (payment.amount <= 0) throw badRequest('errors.invoices.paymentAmount');
  return onLedger(call, async () => ({ kind: 'payment', ...payment }));
}

async function refundPayment(call: MemberCall) {
  const refund = await readBody(call, z.object({ amount, reason: z.string().optional() }));
  return onLedger(call, async (sql, invoice) => {
    // The whole ledger is needed, since earlier refunds reduce what is left of a payment: of 100
    // with 30 already given back, 70 can go and 80 is refused. As only this invoice's entries are
    // read, a payment of another invoice is not found.
    const ledger = await sql.query<StoredLedgerEntry>(
      `select id, kind, amount, method, refund_of_payment_id from invoice_payments
       where invoice_id = $1 order by paid_at desc, id`,
      [invoice.id],
    );
    const payment = ledger.find(({ id }) => id === call.id('paymentId'));
    if (!payment) throw new Refusal(404, message('errors.payments.notFound'));
    if (payment.kind !== 'payment') throw badRequest('errors.payments.onlyPaymentRefundable');
    const left = refundableAmounts(ledger).get(payment.id) ?? 0;
    if (refund.amount <= 0 || refund.amount > left) throw badRequest('errors.invoices.refundAmount');
    // The refund takes over the payment's method and points to it through refundOf, which is
    // stored as refund_of_payment_id.
    return {
      kind: 'refund',
      amount: refund.amount,
      method: payment.method,
      notes: refund.reason,
      refundOf: payment.id,
    };
  });
}

async function issueCreditNote(call: MemberCall) {
  const credit = await readBody(call, z.object({ amount, reason: z.string().optional() }));
  if (credit.amount <= 0) throw badRequest('errors.invoices.creditAmount');
  return onLedger(call, async (sql, invoice) => {
    // The check works in cents: a total of 500.00 with 450.00 paid and a credit of 60.00 goes in
    // as 50000, 45000 and 6000.
    const check = creditNoteCheck({
      totalCents: invoiceTotals(invoice).totalCents,
      amountPaidCents: toCents(invoice.amount_paid ?? 0),
      amountCents: toCents(credit.amount),
    });
    if (!check.ok && check.reason === 'nothingOwed') throw badRequest('errors.invoices.creditNothingOwed');
    if (!check.ok) {
      // The business is read only for this refusal, to write the amount still owed in its own
      // currency and language.
      const [business] = await sql.query<{ currency: string | null; language: string | null }>(
        `select currency, language from businesses where id = $1`,
        [invoice.business_id],
      );
      const owed = formatCurrency(check.owedCents, business?.currency ?? undefined, business?.language);
      throw new Refusal(400, message('errors.invoices.creditTooLarge', { amount: owed }));
    }
    return { kind: 'credit', amount: credit.amount, notes: credit.reason };
  });
}

/**
 * The routes here give positive amounts for refunds and credits as well; kind tells what an entry
 * does.
 */
interface NewEntry extends PaymentLedgerEntry {
  method?: string | null;
  reference?: string;
  notes?: string;
  refundOf?: string;
}

/** Adds an entry to the ledger of the path's invoice. */
function onLedger(call: MemberCall, entryFor: (sql: Sql, invoice: InvoiceRow) => Promise<NewEntry>) {
  return call.db.transaction(async (sql) => {
    const invoice = await findInvoice(sql, call.member.businessId, call.id('invoiceId'));
    // entryFor runs before the insert, so its checks see the ledger without the new entry.
    await addToLedger(sql, invoice, await entryFor(sql, invoice));
  });
}

/** The invoice itself says what is paid and how it stands, as its ledger has it. */
export async function addToLedger(sql: Sql, invoice: InvoiceRow, entry: NewEntry): Promise<void> {
  await sql.query(
    `insert into invoice_payments
       (invoice_id, kind, amount, method, reference, notes, refund_of_payment_id, paid_at)
     values ($1, $2, $3, $4, $5, $6, $7, now())`,
    [invoice.id, entry.kind, entry.amount, entry.method, entry.reference, entry.notes, entry.refundOf],
  );
  // Read after the insert so that the new entry counts. The paid amount is summed anew, not added
  // to the old one.
  const ledger = await sql.query<PaymentLedgerEntry>(
    `select kind, amount from invoice_payments where invoice_id = $1`,
    [invoice.id],
  );
  // Sums of fractions can leave a remainder, as 0.1 + 0.2 gives 0.30000000000000004; rounding
  // stores 0.3.
  const paid = roundToCent(ledgerPaidTotal(ledger));
  const status = invoiceStatusForPaid(invoice.status, toCents(paid), invoiceTotals(invoice).totalCents);
  await sql.query(`update invoices set amount_paid = $2, status = $3 where id = $1`, [
    invoice.id,
    paid,
    status,
  ]);
}
