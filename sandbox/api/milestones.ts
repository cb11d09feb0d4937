import { z } from 'zod';
import { message } from '@/i18n';
import { roundToCent } from '@/rules';
import { amountForPercent } from '@/rules/payment-schedule';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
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
    return undefined;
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
    const line = { description: `${job.title}: ${milestone.name}`, quantity: 1, unitPrice: milestone.amount };
    const [invoice] = await sql.query<{ id: string }>(
      `insert into invoices
         (business_id, number, customer_id, job_id, line_items, discount, tax_rate, tax_treatment, amount_paid)
       select $1, (select coalesce(max(number), 0) + 1 from invoices where business_id = $1), $2, $3,
         jsonb_build_array($4::jsonb || jsonb_build_object('taxable', true, 'taxRate', rate, 'taxRateId', id)),
         0, 0, 'standard', 0
       from (select 1) one left join business_tax_rates on business_id = $1 and is_default and not archived
       limit 1 returning id`,
      [call.member.businessId, job.customer_id, job.id, JSON.stringify(line)],
    );
    await sql.query(`update job_payment_milestones set invoice_id = $2 where id = $1`, [
      milestone.id,
      invoice?.id,
    ]);
    return { invoiceId: invoice?.id };
  });
}

function deleteMilestone(call: MemberCall) {
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const milestone = await findOpenMilestone(call, sql, job.id);
    await sql.query(`delete from job_payment_milestones where id = $1`, [milestone.id]);
    return undefined;
  });
}

interface Milestone {
  id: string;
  name: string;
  amount: number;
  invoice_id: string | null;
}

/** The milestone of the path; refuses one that has its invoice already. */
async function findOpenMilestone(call: MemberCall, sql: Sql, jobId: string): Promise<Milestone> {
  const [milestone] = await sql.query<Milestone>(
    `select id, name, amount, invoice_id from job_payment_milestones where id = $1 and job_id = $2`,
    [call.id('milestoneId'), jobId],
  );
  if (!milestone) throw new Refusal(404, message('errors.paymentSchedule.milestoneNotFound'));
  if (milestone.invoice_id) {
    throw new Refusal(409, message('errors.paymentSchedule.milestoneAlreadyInvoiced'));
  }
  return milestone;
}
