/*
 * Validates estimates, their templates and invoices, which share the same lines, discount and tax
 * rate.
 */
import { z } from 'zod';
import { lineItemSchema } from './job';

const priced = {
  lineItems: z.array(lineItemSchema).min(1, 'errors.validation.addLineItem'),
  discount: z.number().nonnegative().default(0),
  /** A fraction. */
  taxRate: z.number().min(0).max(1).default(0),
};

/**
 * The two rates differ in scale: twenty percent is 20 as a deposit but 0.2 as a tax rate, where 20
 * is refused.
 */
export const estimateSchema = z.object({
  customerId: z.guid(),
  jobId: z.guid().optional(),
  ...priced,
  depositPercent: z.number().min(0).max(100).optional(),
  expiresAt: z.iso.datetime().optional(),
});

export const estimateTemplateSchema = z.object({ name: z.string().min(1).max(200), ...priced });

export const invoiceSchema = z.object({
  customerId: z.guid(),
  jobId: z.guid().optional(),
  estimateId: z.guid().optional(),
  ...priced,
  dueAt: z.iso.datetime().optional(),
});
