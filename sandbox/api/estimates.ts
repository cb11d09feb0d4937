import { z } from 'zod';
import { message, translateNow } from '@/i18n';
import { applySelection, defaultSelection, type LineItem } from '@/rules';
import { type PermissionKey, roleHasPermission } from '@/rules/permissions';
import type { Sql } from '../database';
import { agreeOnPlans } from './agreements';
import { type MemberCall, type Route, readBody } from './frame';
import { zoneOf } from './job';
import { insertJobs, membersAmong, readSlot, siteOf } from './jobs';
import { badRequest, Refusal } from './refusal';
import { findRecipient, noEmail, pricedFields } from './sales-documents';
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
  const { businessId } = call.member;
  return call.db.transaction(async (sql) => {
    const customer = await findRecipient(sql, businessId, form.customerId);
    const isSent = form.send && Boolean(customer.email);
    const [estimate] = await sql.query<{ id: string }>(
      `insert into estimates (business_id, customer_id, status, line_items, discount, tax_rate, tax_treatment)
       values ($1, $2, $3, $4, $5, $6::numeric / 100, $7) returning id`,
      [
        businessId,
        customer.id,
        isSent ? 'sent' : 'draft',
        JSON.stringify(form.lineItems),
        form.discount,
        form.taxRatePercent,
        form.taxTreatment,
      ],
    );
    // It becomes a deposit only when the customer has paid it.
    await sql.query(`insert into service.estimates (estimate_id, deposit_percent) values ($1, $2)`, [
      estimate?.id,
      form.depositPercent,
    ]);
    return form.send && !isSent ? { sendError: translateNow('errors.customers.customerHasNoEmail') } : {};
  });
}

async function sendEstimate(call: MemberCall) {
  const estimate = await findEstimate(call);
  if (!estimate.email) throw noEmail();
  await call.db.query(`update estimates set status = 'sent' where id = $1 and status = 'draft'`, [
    estimate.id,
  ]);
  return undefined;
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
    return undefined;
  });
}

const conversion = z.object({
  target: z.enum(['job', 'invoice']),
  scheduledStartLocal: z.string().optional(),
  assignedTeamMemberIds: z.array(z.uuid()).optional(),
});
type Conversion = z.infer<typeof conversion>;

const RIGHTS = { job: 'jobs:write', invoice: 'invoices:write' } as const satisfies Record<
  string,
  PermissionKey
>;

async function convertEstimate(call: MemberCall) {
  const wanted = await readBody(call, conversion);
  const right = RIGHTS[wanted.target];
  if (!roleHasPermission(call.member.permissions, right)) {
    throw new Refusal(403, `Your role does not include this (${right}).`);
  }
  return call.db.transaction(async (sql) => {
    const estimate = await findEstimate(call, sql);
    return wanted.target === 'job' ? toJob(call, sql, estimate, wanted) : toInvoice(sql, estimate);
  });
}

async function toJob({ member }: MemberCall, sql: Sql, estimate: Estimate, wanted: Conversion) {
  if (estimate.job_id) return { jobId: estimate.job_id, alreadyConverted: true };
  const work = chosenLines(estimate).map(({ description }) => description);
  const { businessId, permissions } = member;
  const mayAssign = roleHasPermission(permissions, 'jobs:assign');
  const [jobId] = await insertJobs(
    sql,
    businessId,
    {
      title: work[0] ?? translateNow('documents.estimate'),
      description: work.join('\n'),
      customerId: estimate.customer_id,
      propertyId: await siteOf(sql, estimate.customer_id, null),
      assignees: mayAssign ? await membersAmong(sql, businessId, wanted.assignedTeamMemberIds ?? []) : [],
    },
    [readSlot(wanted, await zoneOf(sql, businessId))],
  );
  await sql.query(`update estimates set job_id = $2 where id = $1`, [estimate.id, jobId]);
  return { jobId, alreadyConverted: false };
}

/** A draft with what the customer has chosen; a deposit that they have paid stands in its ledger. */
async function toInvoice(sql: Sql, estimate: Estimate) {
  if (estimate.invoice_id) return { invoiceId: estimate.invoice_id };
  const deposit = estimate.deposit_amount ?? 0;
  const [invoice] = await sql.query<{ id: string }>(
    `insert into invoices (business_id, number, customer_id, job_id, line_items, discount, tax_rate,
       tax_treatment, amount_paid)
     select business_id, (select coalesce(max(number), 0) + 1 from invoices where business_id = estimates.business_id),
       customer_id, job_id, $2, discount, tax_rate, coalesce(tax_treatment, 'standard'), $3
     from estimates where id = $1 returning id`,
    [estimate.id, JSON.stringify(chosenLines(estimate)), deposit],
  );
  if (deposit > 0) {
    await sql.query(
      `insert into invoice_payments (invoice_id, kind, amount, method, paid_at)
       values ($1, 'payment', $2, 'online', now())`,
      [invoice?.id, deposit],
    );
  }
  await sql.query(
    `insert into service.estimates (estimate_id, invoice_id) values ($1, $2)
     on conflict (estimate_id) do update set invoice_id = excluded.invoice_id`,
    [estimate.id, invoice?.id],
  );
  return { invoiceId: invoice?.id };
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
  return undefined;
}

async function deletePhoto(call: MemberCall) {
  const estimate = await findEstimate(call);
  const [photo] = await call.db.query<{ storage_path: string }>(
    `delete from estimate_photos where id = $1 and estimate_id = $2 returning storage_path`,
    [call.id('photoId'), estimate.id],
  );
  if (!photo) throw new Refusal(404, message('errors.jobs.photoGone'));
  call.storage.remove('estimate-photos', photo.storage_path);
  return undefined;
}

async function deleteEstimate(call: MemberCall) {
  const estimate = await findEstimate(call);
  const photos = await call.db.query<{ storage_path: string }>(
    `select storage_path from estimate_photos where estimate_id = $1`,
    [estimate.id],
  );
  await call.db.query(`delete from estimates where id = $1`, [estimate.id]);
  for (const { storage_path } of photos) call.storage.remove('estimate-photos', storage_path);
  return undefined;
}

interface Estimate {
  id: string;
  status: string;
  customer_id: string | null;
  email: string | null;
  job_id: string | null;
  invoice_id: string | null;
  line_items: LineItem[] | null;
  deposit_amount: number | null;
}

/** The estimate of the path; refuses one that is gone or another business's. */
async function findEstimate(call: MemberCall, sql: Sql = call.db): Promise<Estimate> {
  const [estimate] = await sql.query<Estimate>(
    `select e.id, e.status, e.customer_id, c.email, e.job_id, s.invoice_id, e.line_items, e.deposit_amount
     from estimates e
     left join customers c on c.id = e.customer_id
     left join service.estimates s on s.estimate_id = e.id
     where e.id = $1 and e.business_id = $2`,
    [call.id('estimateId'), call.member.businessId],
  );
  if (!estimate) throw new Refusal(404, message('errors.estimates.notFound'));
  return estimate;
}
