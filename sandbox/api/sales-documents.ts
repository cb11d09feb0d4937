import { z } from 'zod';

/** A priced line; what else it carries stays with it. */
const line = z
  .object({
    description: z.string().trim().min(1),
    quantity: z.number(),
    unitPrice: z.number(),
    taxable: z.boolean(),
    taxRate: z.number().min(0).max(1).optional(),
  })
  .catchall(z.json());

/** What estimates, their templates and invoices have in common. */
export const pricedFields = {
  lineItems: z.array(line).min(1),
  discount: z.number().min(0),
  taxRatePercent: z.number().min(0).max(100),
  taxTreatment: z.enum(['standard', 'reverse_charge', 'zero', 'exempt']),
};

export const PAYMENT_TERM_DAYS = 14;
