import { z } from 'zod';
import { message } from '@/i18n';
import { readAmount, roundToCent } from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest, Refusal } from './refusal';
import { keepFile, upload } from './uploads';

export const businessExpenseRoutes: Route[] = [
  ['POST', '/expenses', 'reports:read', addExpense],
  ['DELETE', '/expenses/:expenseId', 'reports:read', removeExpense],
];

const optional = z
  .string()
  .optional()
  .transform((text) => text?.trim() || null);

const expense = z.object({
  description: z.string().trim().min(1),
  category: optional,
  // A form with a receipt can only hold texts.
  amount: z.coerce.number().positive(),
  taxAmount: optional,
  taxReclaimable: z.enum(['on', 'off']),
  supplier: optional,
  reference: optional,
  incurredBy: z.uuid().optional(),
  expenseDate: z.iso.date(),
  receipt: upload,
});

async function addExpense(call: MemberCall) {
  const { businessId, permissions } = call.member;
  const { receipt, ...sent } = await readBody(call, expense);
  // Typed by hand, perhaps with a comma.
  const tax = sent.taxAmount === null ? 0 : readAmount(sent.taxAmount);
  if (tax === null || tax < 0) throw badRequest('errors.expenses.taxZeroOrMore');
  const others = sent.incurredBy && roleHasPermission(permissions, 'team:manage');
  const [added] = await call.db.query<{ id: string }>(
    `insert into business_expenses (business_id, description, category, amount, tax_amount, tax_reclaimable,
       supplier, reference, incurred_by, expense_date)
     values ($1, $2, $3, $4, $5, $6, $7, $8, $9, $10) returning id`,
    [
      businessId,
      sent.description,
      sent.category,
      roundToCent(sent.amount),
      tax,
      sent.taxReclaimable === 'on',
      sent.supplier,
      sent.reference,
      others ? sent.incurredBy : call.userId,
      sent.expenseDate,
    ],
  );
  if (receipt && added) await keepFile(call, 'expense-receipts', added, receipt);
  return undefined;
}

async function removeExpense(call: MemberCall) {
  const removed = await call.db.query(
    `delete from business_expenses where id = $1 and business_id = $2 returning id`,
    [call.id('expenseId'), call.member.businessId],
  );
  if (removed.length === 0) throw new Refusal(404, message('errors.accounting.expenseGone'));
  return undefined;
}
