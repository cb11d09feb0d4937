/*
 * Adds, sends and deletes a business's invoices, each in one transaction. A new invoice starts as
 * a numbered draft; issue later freezes its totals and sets its due date and status, either right
 * after the insert or on a separate send call. findInvoice guards sending and deleting by looking
 * the row up by id and business together, so the statements after it can go by id alone.
 * amount_paid is in major units while the frozen totals are in cents, and toCents bridges the two.
 */
import { z } from 'zod';
import { message, translateNow } from '@/i18n';
import {
  type InvoiceAmounts,
  invoiceDueAt,
  invoiceStatusForPaid,
  invoiceTotals,
  invoiceTotalsToFreeze,
  toCents,
  type WorkflowStage,
} from '@/rules';
import type { Sql } from '../database';
import { insertRow, type NewRow } from '../rows';
import { findCustomer } from './customers';
import { type MemberCall, type Route, readBody } from './frame';
import { zoneOf } from './job';
import { badRequest, Refusal } from './refusal';
import { PAYMENT_TERM_DAYS, pricedFields } from './sales-documents';

export const invoiceRoutes: Route[] = [
  ['POST', '/invoices', 'invoices:write', addInvoice],
  ['POST', '/invoices/:invoiceId/send', 'invoices:write', sendInvoice],
  ['DELETE', '/invoices/:invoiceId', 'invoices:write', deleteInvoice],
];

const invoiceForm = z.object({
  ...pricedFields,
  customerId: z.uuid(),
  jobId: z.uuid().nullable(),
  send: z.boolean(),
});

async function addInvoice(call: MemberCall) {
  const form = await readBody(call, invoiceForm);
  const { businessId } = call.member;
  return call.db.transaction(async (sql) => {
    const customer = await findCustomer(call, form.customerId, sql);
    if (form.jobId) await moveToInvoiced(sql, businessId, form.jobId);
    // The form has the tax rate in percent and the column holds a fraction: 19 is stored as 0.19.
    const { id } = await insertDraft(sql, businessId, {
      customer_id: customer.id,
      job_id: form.jobId,
      line_items: form.lineItems,
      discount: form.discount,
      tax_rate: form.taxRatePercent / 100,
      tax_treatment: form.taxTreatment,
    });
    // The row is read back because issue needs the customer's email and the stored amounts. A
    // sendError travels beside the id, so the caller still learns which draft was made.
    return { id, ...(form.send ? await issue(sql, await findInvoice(sql, businessId, id)) : {}) };
  });
}

/** A draft under the business's next number. */
export async function insertDraft(
  sql: Sql,
  businessId: string,
  draft: Omit<NewRow<'invoices'>, 'business_id'>,
) {
  // A business without invoices gets 0 here, so its first is number 1; after 41 comes 42.
  const [last] = await sql.query<{ number: number }>(
    `select coalesce(max(number), 0) as number from invoices where business_id = $1`,
    [businessId],
  );
  // The order of the spreads matters: the draft overrides the defaults above it, while business_id
  // and number come last so that no draft can set them.
  return insertRow(sql, 'invoices', {
    discount: 0,
    tax_rate: 0,
    tax_treatment: 'standard',
    amount_paid: 0,
    status: 'draft',
    ...draft,
    business_id: businessId,
    number: 1 + (last?.number ?? 0),
  });
}

/** The job moves on, never back; a workflow without such a stage leaves it where it is. */
async function moveToInvoiced(sql: Sql, businessId: string, jobId: string) {
  const [job] = await sql.query<{ workflow_stage_key: string; workflow_stages: WorkflowStage[] | null }>(
    `select j.workflow_stage_key, t.workflow_stages from jobs j left join trade_configs t on t.id = j.trade_config_id
     where j.id = $1 and j.business_id = $2`,
    [jobId, businessId],
  );
  if (!job) throw new Refusal(404, message('errors.jobs.gone'));
  // A stage that the workflow lacks counts as 0. With done at 3 and invoiced at 4, a job in done
  // moves on and one at 5 stays; without an invoiced stage 0 is not above 3, so nothing changes.
  const placeOf = (key: string) => job.workflow_stages?.find((stage) => stage.key === key)?.order ?? 0;
  if (placeOf('invoiced') > placeOf(job.workflow_stage_key)) {
    await sql.query(`update jobs set workflow_stage_key = 'invoiced' where id = $1`, [jobId]);
  }
}

function sendInvoice(call: MemberCall) {
  return call.db.transaction(async (sql) =>
    issue(sql, await findInvoice(sql, call.member.businessId, call.id('invoiceId'))),
  );
}

/** From now on a draft's totals stand, and it falls due. One that has gone out before only goes out again. */
async function issue(sql: Sql, invoice: InvoiceRow): Promise<{ sendError?: string }> {
  // Returned, not thrown: a throw would fail addInvoice's transaction, and the new draft with it.
  if (!invoice.email) return { sendError: translateNow('errors.customers.customerHasNoEmail') };
  // Totals and due date are set once; a second send must not shift them.
  if (invoice.status !== 'draft') return {};
  const totals = invoiceTotalsToFreeze(invoice);
  const zone = await zoneOf(sql, invoice.business_id);
  await sql.query(
    `update invoices set status = $2, due_at = $3, subtotal_cents = $4, tax_cents = $5, total_cents = $6
     where id = $1`,
    [
      invoice.id,
      // Money can come in before the invoice goes out.
      invoiceStatusForPaid('sent', toCents(invoice.amount_paid ?? 0), totals.total_cents),
      invoiceDueAt(new Date(), PAYMENT_TERM_DAYS, zone),
      totals.subtotal_cents,
      totals.tax_cents,
      totals.total_cents,
    ],
  );
  return {};
}

async function deleteInvoice(call: MemberCall) {
  return call.db.transaction(async (sql) => {
    const { id } = await findInvoice(sql, call.member.businessId, call.id('invoiceId'));
    // A ledger entry of any kind, a credit note too, keeps the invoice from being deleted.
    const ledger = await sql.query(`select 1 from invoice_payments where invoice_id = $1 limit 1`, [id]);
    if (ledger.length > 0) throw badRequest('errors.mobileApi.invoiceHasPayments');
    await sql.query(`delete from invoices where id = $1`, [id]);
  });
}

export interface InvoiceRow extends InvoiceAmounts {
  id: string;
  business_id: string;
  /** In major units. */
  amount_paid: number | null;
  /** The customer's. */
  email: string | null;
}

/** Refuses an invoice that is gone or another business's. */
export async function findInvoice(sql: Sql, businessId: string, id: string): Promise<InvoiceRow> {
  // The left join still finds an invoice without a customer; its email is then null, which issue
  // reports.
  const [invoice] = await sql.query<InvoiceRow>(
    `select i.*, c.email from invoices i left join customers c on c.id = i.customer_id
     where i.id = $1 and i.business_id = $2`,
    [id, businessId],
  );
  if (!invoice) throw new Refusal(404, message('errors.invoices.notFound'));
  return invoice;
}

/** What the customer still has to pay; a void invoice is owed nothing. */
export const owedCents = (invoice: InvoiceRow): number =>
  invoice.status === 'void' ? 0 : invoiceTotals(invoice).totalCents - toCents(invoice.amount_paid ?? 0);
