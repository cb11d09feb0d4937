import { z } from 'zod';
import { message, translateNow } from '@/i18n';
import { applySelection, defaultSelection, type LineItem } from '@/rules';
import type { Sql } from '../database';
import { insertRow, type Row } from '../rows';
import { agreeOnPlans } from './agreements';
import { findCustomer } from './customers';
import { demand, type MemberCall, type Route, readBody } from './frame';
import { insertDraft } from './invoices';
import { zoneOf } from './job';
import { crewOf, insertJobs, readSlot, siteOf } from './jobs';
import { badRequest, Refusal } from './refusal';
import { pricedFields } from './sales-documents';
import { keepFile, upload } from './uploads';

export const estimateRoutes: Route[] = [
  ['POST', '/estimates', 'estimates:write', addEstimate],
  ['POST', '/estimates/:estimateId/send', 'estimates:write', sendEstimate],
  ['POST', '/estimates/:estimateId/status', 'estimates:write', answerEstimate],
  // The right depends on what it becomes.
  ['POST', '/estimates/:estimateId/convert', 'member', convertEstimate],
  ['POST', '/estimates/:estimateId/photos', 'estimates:write', addPhoto],
  ['DELETE', '/estimates/:estimateId/photos/:photoId', 'estimates:write', deletePhoto],
  ['DELETE', '/estimates/:estimateId', 'estimates:write', deleteEstimate],
];

const estimateForm = z.object({
  ...pricedFields,
  customerId: z.uuid(),
  depositPercent: z.number().min(0).max(100).optional(),
  send: z.boolean(),
});

async function addEstimate(call: MemberCall) {
  const form = await readBody(call, estimateForm);
  return call.db.transaction(async (sql) => {
    const customer = await findCustomer(call, form.customerId, sql);
    const isSent = form.send && Boolean(customer.email);
    // A deposit is asked for when the customer approves, and stands here only once it is paid.
    await insertRow(sql, 'estimates', {
      business_id: call.member.businessId,
      customer_id: customer.id,
      status: isSent ? 'sent' : 'draft',
      line_items: form.lineItems,
      discount: form.discount,
      tax_rate: form.taxRatePercent / 100,
      tax_treatment: form.taxTreatment,
    });
    return form.send && !isSent ? { sendError: translateNow('errors.customers.customerHasNoEmail') } : {};
  });
}

async function sendEstimate(call: MemberCall) {
  const estimate = await findEstimate(call);
  if (!estimate.email) throw badRequest('errors.customers.customerHasNoEmail');
  await call.db.query(`update estimates set status = 'sent' where id = $1 and status = 'draft'`, [
    estimate.id,
  ]);
}

/** An answer stands: an old page must not undo what the customer has signed. */
async function answerEstimate(call: MemberCall) {
  const { status } = await readBody(call, z.object({ status: z.enum(['approved', 'declined']) }));
  return call.db.transaction(async (sql) => {
    const estimate = await findEstimate(call, sql);
    if (estimate.status === status) return undefined;
    if (estimate.status === 'approved' || estimate.status === 'declined') {
      throw new Refusal(409, message('errors.estimates.refusal_locked'));
    }
    await sql.query(`update estimates set status = $2 where id = $1`, [estimate.id, status]);
    if (status === 'approved' && estimate.customer_id) {
      await agreeOnPlans(sql, call.member.businessId, estimate.customer_id, chosenLines(estimate));
    }
  });
}

const conversion = z.object({
  target: z.enum(['job', 'invoice']),
  scheduledStartLocal: z.string().optional(),
  assignedTeamMemberIds: z.array(z.uuid()).optional(),
});
type Conversion = z.infer<typeof conversion>;

async function convertEstimate(call: MemberCall) {
  const wanted = await readBody(call, conversion);
  demand(call.member, `${wanted.target}s:write`);
  return call.db.transaction(async (sql) => {
    const estimate = await findEstimate(call, sql);
    return wanted.target === 'job' ? toJob(call, sql, estimate, wanted) : toInvoice(sql, estimate);
  });
}

async function toJob(call: MemberCall, sql: Sql, estimate: Estimate, wanted: Conversion) {
  if (estimate.job_id) return { jobId: estimate.job_id, alreadyConverted: true };
  const work = chosenLines(estimate).map(({ description }) => description);
  const { businessId } = call.member;
  const [jobId] = await insertJobs(
    sql,
    businessId,
    {
      title: work[0] ?? translateNow('documents.estimate'),
      description: work.join('\n'),
      customerId: estimate.customer_id,
      propertyId: await siteOf(sql, estimate.customer_id, null),
      assignees: await crewOf(call, sql, wanted.assignedTeamMemberIds),
    },
    [readSlot(wanted, await zoneOf(sql, businessId))],
  );
  await sql.query(`update estimates set job_id = $2 where id = $1`, [estimate.id, jobId]);
  // The work may have been billed already, and then the job must show it.
  await sql.query(`update invoices set job_id = $2 where id = $1`, [estimate.invoice_id, jobId]);
  return { jobId, alreadyConverted: false };
}

/** A draft with what the customer has chosen; a deposit that they have paid stands in its ledger. */
async function toInvoice(sql: Sql, estimate: Estimate) {
  if (estimate.invoice_id) return { invoiceId: estimate.invoice_id };
  const deposit = estimate.deposit_amount ?? 0;
  const { id } = await insertDraft(sql, estimate.business_id, {
    customer_id: estimate.customer_id,
    job_id: estimate.job_id,
    line_items: chosenLines(estimate),
    discount: estimate.discount,
    tax_rate: estimate.tax_rate,
    tax_treatment: estimate.tax_treatment ?? 'standard',
    amount_paid: deposit,
  });
  if (deposit > 0) {
    await insertRow(sql, 'invoice_payments', {
      invoice_id: id,
      kind: 'payment',
      amount: deposit,
      method: 'online',
      paid_at: new Date().toISOString(),
    });
  }
  await sql.query(`insert into service.converted_estimates (estimate_id, invoice_id) values ($1, $2)`, [
    estimate.id,
    id,
  ]);
  return { invoiceId: id };
}

const chosenLines = ({ line_items }: Estimate) => {
  const lines = line_items ?? [];
  return applySelection(lines, defaultSelection(lines));
};

async function addPhoto(call: MemberCall) {
  const { photo, caption } = await readBody(
    call,
    z.object({ photo: upload, caption: z.string().optional() }),
  );
  const estimate = await findEstimate(call);
  if (!photo) throw badRequest('errors.mobileApi.takePhotoFirst');
  await call.db.query(
    `insert into estimate_photos (estimate_id, storage_path, caption) values ($1, $2, $3)`,
    [estimate.id, await keepFile(call, 'estimate-photos', estimate, photo), caption?.trim() || null],
  );
}

async function deletePhoto(call: MemberCall) {
  const estimate = await findEstimate(call);
  const [photo] = await call.db.query<{ storage_path: string }>(
    `delete from estimate_photos where id = $1 and estimate_id = $2 returning storage_path`,
    [call.id('photoId'), estimate.id],
  );
  if (!photo) throw new Refusal(404, message('errors.jobs.photoGone'));
  call.storage.remove('estimate-photos', photo.storage_path);
}

async function deleteEstimate(call: MemberCall) {
  const estimate = await findEstimate(call);
  const photos = await call.db.query<{ storage_path: string }>(
    `select storage_path from estimate_photos where estimate_id = $1`,
    [estimate.id],
  );
  await call.db.query(`delete from estimates where id = $1`, [estimate.id]);
  for (const { storage_path } of photos) call.storage.remove('estimate-photos', storage_path);
}

interface Estimate extends Omit<Row<'estimates'>, 'line_items'> {
  // As a type of its own: JSON columns take no interface.
  line_items: Pick<LineItem, keyof LineItem>[] | null;
  /** The customer's. */
  email: string | null;
  invoice_id: string | null;
}

/** The estimate of the path; refuses one that is gone or another business's. */
async function findEstimate(call: MemberCall, sql: Sql = call.db): Promise<Estimate> {
  const [estimate] = await sql.query<Estimate>(
    `select e.*, c.email, s.invoice_id
     from estimates e
     left join customers c on c.id = e.customer_id
     left join service.converted_estimates s on s.estimate_id = e.id
     where e.id = $1 and e.business_id = $2`,
    [call.id('estimateId'), call.member.businessId],
  );
  if (!estimate) throw new Refusal(404, message('errors.estimates.notFound'));
  return estimate;
}
