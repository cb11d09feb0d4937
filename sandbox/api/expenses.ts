import { z } from 'zod';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob, removeFromJob } from './job';
import { badRequest } from './refusal';
import { keepFile, upload } from './uploads';

export const expenseRoutes: Route[] = [
  ['POST', '/jobs/:jobId/expenses', 'jobs:write', addExpense],
  ['DELETE', '/jobs/:jobId/expenses/:expenseId', 'jobs:write', deleteExpense],
];

const expense = z.object({
  description: z.string().trim(),
  // A form with a receipt can only hold texts.
  amount: z.union([
    z.number(),
    z
      .string()
      .regex(/^\d+(\.\d+)?$/)
      .transform(Number),
  ]),
  receipt: upload,
});

async function addExpense(call: MemberCall) {
  const { description, amount, receipt } = await readBody(call, expense);
  const job = await findJob(call);
  if (description === '' || amount <= 0) throw badRequest('errors.jobs.expenseDescriptionAndAmount');
  if (receipt) await keepFile(call, 'expense-receipts', job, receipt);
  await call.db.query(
    `insert into job_expenses (business_id, job_id, description, amount, incurred_by) values ($1, $2, $3, $4, $5)`,
    [call.member.businessId, job.id, description, amount, call.userId],
  );
}

/** The receipt stays for the accounts. */
async function deleteExpense(call: MemberCall) {
  await removeFromJob(call, 'job_expenses', 'expenseId');
}
