import { z } from 'zod';
import { message } from '@/i18n';
import { roundToCent } from '@/rules';
import { amountForPercent } from '@/rules/web/payment-schedule';
import type { Sql } from '../database';
import { type Row, updateRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { insertDraft } from './invoices';
import { findJob } from './job';
import { badRequest, Refusal } from './refusal';

export const milestoneRoutes: Route[] = [
  ['POST', '/jobs/:jobId/milestones', 'invoices:write', addMilestone],
  ['POST', '/jobs/:jobId/milestones/:milestoneId', 'invoices:write', invoiceMilestone],
  ['DELETE', '/jobs/:jobId/milestones/:milestoneId', 'invoices:write', deleteMilestone],
];

const milestoneForm = z.object({
  name: z.string().trim(),
  basis: z.enum(['percent', 'amount']),
  value: z.number(),
  dueAt: z.iso.date().optional(),
});

async function addMilestone(call: MemberCall) {
  const { name, basis, value, dueAt } = await readBody(call, milestoneForm);
  const isShare = basis === 'percent';
  if (name === '') throw badRequest('errors.jobs.milestoneName');
  if (value <= 0) throw badRequest('errors.jobs.milestoneAmount');
  if (isShare && value > 100) throw badRequest('errors.jobs.milestoneOverHundred');
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const amount = isShare ? amountForPercent(await valueOfWork(sql, job.id), value) : roundToCent(value);
    if (amount === 0) throw badRequest('errors.paymentSchedule.addLineItemsFirst');
    await sql.query(
      `insert into job_payment_milestones (job_id, name, amount, percent, due_at, sequence)
       select $1, $2, $3, $4, $5, coalesce(max(sequence) + 1, 0) from job_payment_milestones where job_id = $1`,
      [job.id, name, amount, isShare ? value : null, dueAt],
    );
  });
}

/** What is booked on the job, at the prices at which an invoice would list it. */
async function valueOfWork(sql: Sql, jobId: string): Promise<number> {
  const [work] = await sql.query<{ total: number }>(
    `select coalesce(sum(quantity * price), 0) as total from (
       select quantity, unit_cost_at_use as price from job_materials_used where job_id = $1
       union all select quantity, unit_price_at_use from job_products_used where job_id = $1
       union all select quantity, unit_price_at_use from job_services_used where job_id = $1
       union all select quantity, unit_price from job_adhoc_items where job_id = $1
     ) booked`,
    [jobId],
  );
  return work?.total ?? 0;
}

function invoiceMilestone(call: MemberCall) {
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const milestone = await findOpenMilestone(call, sql, job.id);
    const [tax] = await sql.query<Row<'business_tax_rates'>>(
      `select * from business_tax_rates where business_id = $1 and is_default and not archived`,
      [job.business_id],
    );
    const { id: invoiceId } = await insertDraft(sql, job.business_id, {
      customer_id: job.customer_id,
      job_id: job.id,
      line_items: [
        {
          description: `${job.title}: ${milestone.name}`,
          quantity: 1,
          unitPrice: milestone.amount,
          taxable: true,
          taxRate: tax?.rate,
          taxRateId: tax?.id,
        },
      ],
    });
    await updateRow(sql, 'job_payment_milestones', milestone.id, { invoice_id: invoiceId });
    return { invoiceId };
  });
}

function deleteMilestone(call: MemberCall) {
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const milestone = await findOpenMilestone(call, sql, job.id);
    await sql.query(`delete from job_payment_milestones where id = $1`, [milestone.id]);
  });
}

/** The milestone of the path; refuses one that has its invoice already. */
async function findOpenMilestone(call: MemberCall, sql: Sql, jobId: string) {
  const [milestone] = await sql.query<Row<'job_payment_milestones'>>(
    `select * from job_payment_milestones where id = $1 and job_id = $2`,
    [call.id('milestoneId'), jobId],
  );
  if (!milestone) throw new Refusal(404, message('errors.paymentSchedule.milestoneNotFound'));
  if (milestone.invoice_id) {
    throw new Refusal(409, message('errors.paymentSchedule.milestoneAlreadyInvoiced'));
  }
  return milestone;
}
