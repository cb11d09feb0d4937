/*
 * Takes a card payment in three steps that share one row of service.reader_payments. Starting
 * stores the attempt and answers with the link to the reader's page; the page writes is_approved
 * and sends the browser back; completing reads the row and adds an approved payment to the ledger.
 * The two routes are for members, while showReader stands outside them and takes the plain
 * request.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import { formatCurrency } from '@/rules';
import type { Database } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import { findInvoice, owedCents } from './invoices';
import { addToLedger } from './ledger';
import { badRequest, Refusal } from './refusal';

/** Payments on a card reader, whose own app is a page of the sandbox here. */
export const readerPaymentRoutes: Route[] = [
  ['POST', '/invoices/:invoiceId/reader-payment', 'payments:process', startPayment],
  ['POST', '/reader-payments/complete', 'payments:process', completePayment],
];

/**
 * Builds the link and is cut off the path again by its length, so it needs both slashes:
 * '/card-reader/abc' loses 13 characters and leaves 'abc'.
 */
export const READER_PAGE = '/card-reader/';
const PHONE = 'tavrel://';
const ID_IN_LINK = 'foreign-tx-id';

async function startPayment(call: MemberCall) {
  const { amountCents } = await readBody(call, z.object({ amountCents: z.int().positive() }));
  const { businessId } = call.member;
  return call.db.transaction(async (sql) => {
    const invoice = await findInvoice(sql, businessId, call.id('invoiceId'));
    const [preferences] = await sql.query<{ card_reader_enabled: boolean | null }>(
      `select card_reader_enabled from business_preferences where business_id = $1`,
      [businessId],
    );
    // No row, null and false all mean that the business has no reader.
    if (!preferences?.card_reader_enabled) throw badRequest('errors.payments.readerNotConfigured');
    const owed = owedCents(invoice);
    if (owed <= 0) throw badRequest('errors.invoices.nothingToPay');
    // Less than what is owed is fine: with 5000 cents open, 2000 passes and 6000 doesn't.
    if (amountCents > owed) throw badRequest('errors.payments.readerNotStarted');
    const [attempt] = await sql.query<{ id: string }>(
      `insert into service.reader_payments (business_id, invoice_id, amount_cents, return_to)
       values ($1, $2, $3, $4) returning id`,
      // A browser says where it has the app from.
      [businessId, invoice.id, amountCents, call.request.headers.get('origin') ?? PHONE],
    );
    const foreignTxId = attempt?.id ?? '';
    return { url: new URL(`${READER_PAGE}${foreignTxId}`, call.request.url).href, foreignTxId };
  });
}

interface Attempt {
  id: string;
  invoice_id: string;
  amount_cents: number;
  /** As the reader's app left it; null while nobody has held a card to it. */
  is_approved: boolean | null;
  /**
   * Set when the payment goes into the ledger, so that a link opened again later adds nothing.
   */
  is_recorded: boolean;
}

/** Any page can make up a return link: it only names the payment, and the reader's own record says how it went. */
async function completePayment(call: MemberCall) {
  const { url } = await readBody(call, z.object({ url: z.string() }));
  const { businessId } = call.member;
  return call.db.transaction(async (sql) => {
    // The id is compared as text: one that is no uuid then finds no row and ends in the 404
    // instead of failing in a cast.
    const [attempt] = await sql.query<Attempt>(
      `select id, invoice_id, amount_cents, is_approved, is_recorded from service.reader_payments
       where id::text = $1 and business_id = $2`,
      [URL.parse(url)?.searchParams.get(ID_IN_LINK), businessId],
    );
    if (!attempt) throw new Refusal(404, message('errors.payments.readerAttemptUnknown'));
    // What each answer starts from; the fields after the spread win. `recorded` is true just for
    // the call that adds to the ledger, while a repeated one gets `succeeded` alone.
    const answer = { invoiceId: attempt.invoice_id, recorded: false, succeeded: false, message: null };
    if (attempt.is_approved === null) return { ...answer, message: 'Nobody has held a card to the reader.' };
    if (!attempt.is_approved) return { ...answer, message: 'The bank has declined the card.' };
    if (attempt.is_recorded) return { ...answer, succeeded: true };
    // In one transaction with the ledger entry, so a failure there takes the mark back too.
    await sql.query(`update service.reader_payments set is_recorded = true where id = $1`, [attempt.id]);
    // The attempt counts in cents, the ledger in whole units: 1250 becomes 12.5. The invoice is
    // read afresh, as it may have changed since the start.
    await addToLedger(sql, await findInvoice(sql, businessId, attempt.invoice_id), {
      kind: 'payment',
      amount: attempt.amount_cents / 100,
      method: 'card',
    });
    return { ...answer, succeeded: true, recorded: true };
  });
}

/** The reader's app: it takes the card, or doesn't, and goes back to where it was opened from. */
export async function showReader(request: Request, db: Database): Promise<Response> {
  const { pathname } = new URL(request.url);
  const [attempt] = await db.query<Attempt & { return_to: string; currency: string | null }>(
    `select r.*, b.currency from service.reader_payments r join businesses b on b.id = r.business_id
     where r.id::text = $1`,
    [pathname.slice(READER_PAGE.length)],
  );
  if (!attempt) return new Response('No such payment', { status: 404 });
  if (request.method !== 'POST') return page(formatCurrency(attempt.amount_cents, attempt.currency ?? 'USD'));

  const isApproved = new URLSearchParams(await request.text()).get('card') === 'approve';
  // In SQL null or false is null, so without coalesce a first decline would still look as if
  // nobody had held a card to the reader. A decline may be followed by an approval.
  await db.query(
    // Money that has been taken stays taken.
    `update service.reader_payments set is_approved = coalesce(is_approved, false) or $2 where id = $1`,
    [attempt.id, isApproved],
  );
  // Tells of this press alone. completePayment doesn't read it but goes by the row.
  const status = isApproved ? 'success' : 'failed';
  const location = `${attempt.return_to}/sumup-return?smp-status=${status}&${ID_IN_LINK}=${attempt.id}`;
  // After a 303 the browser fetches the next page with GET instead of posting the form again.
  return new Response(null, { status: 303, headers: { location } });
}

/**
 * The form names no action, so it posts to the address it was opened at, which brings the id back
 * to showReader.
 */
const page = (amount: string) =>
  new Response(
    `<!doctype html><meta name="viewport" content="width=device-width"><title>Card reader</title>
<style>body { font: 20px sans-serif; text-align: center } button { font: inherit; padding: 16px; margin: 8px }</style>
<h1>${amount}</h1><form method="post">
<button name="card" value="approve">Approve</button><button name="card" value="decline">Decline</button></form>`,
    { headers: { 'content-type': 'text/html; charset=utf-8' } },
  );
