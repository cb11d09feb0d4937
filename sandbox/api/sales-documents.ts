import { z } from 'zod';
import { message } from '@/i18n';
import type { Sql } from '../database';
import { badRequest, Refusal } from './refusal';

/** A priced line; what else it carries stays with it. */
const line = z.looseObject({
  description: z.string().trim().min(1),
  quantity: z.number(),
  unitPrice: z.number(),
  taxable: z.boolean(),
  taxRate: z.number().min(0).max(1).optional(),
});

/** What estimates, their templates and invoices have in common. */
export const pricedFields = {
  lineItems: z.array(line).min(1),
  discount: z.number().min(0),
  taxRatePercent: z.number().min(0).max(100),
  taxTreatment: z.enum(['standard', 'reverse_charge', 'zero', 'exempt']),
};

export const PAYMENT_TERM_DAYS = 14;

/** The customer of a new document, with the address to which it can go. */
export async function findRecipient(sql: Sql, businessId: string, customerId: string) {
  const [customer] = await sql.query<{ id: string; email: string | null }>(
    `select id, email from customers where id = $1 and business_id = $2 and deleted_at is null`,
    [customerId, businessId],
  );
  if (!customer) throw new Refusal(404, message('errors.mobileApi.customerGone'));
  return customer;
}

export const noEmail = () => badRequest('errors.customers.customerHasNoEmail');
