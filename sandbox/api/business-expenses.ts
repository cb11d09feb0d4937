import { z } from 'zod';
import { readAmount, roundToCent } from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import { insertRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest } from './refusal';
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
  const { id } = await insertRow(call.db, 'business_expenses', {
    business_id: businessId,
    description: sent.description,
    category: sent.category,
    amount: roundToCent(sent.amount),
    tax_amount: tax,
    tax_reclaimable: sent.taxReclaimable === 'on',
    supplier: sent.supplier,
    reference: sent.reference,
    incurred_by: others ? sent.incurredBy : call.userId,
    expense_date: sent.expenseDate,
  });
  if (receipt) await keepFile(call, 'expense-receipts', { id }, receipt);
}

async function removeExpense(call: MemberCall) {
  const { id } = await findRow(call, 'business_expenses', call.id('expenseId'));
  await call.db.query(`delete from business_expenses where id = $1`, [id]);
}
