/*
 * Validates a customer and a property, whose address follows the same rules as that of a business.
 */
import { z } from 'zod';
import { addressSchema } from './business';

/**
 * A blank email must be left out, since an empty text is refused.
 */
export const customerSchema = z.object({
  fullName: z.string().min(1).max(200),
  email: z.email().optional(),
  phone: z.string().min(7).max(20).optional(),
  tags: z.array(z.string()).default([]),
  notes: z.string().max(5000).optional(),
  customFields: z.record(z.string(), z.unknown()).default({}),
});

export const propertySchema = z.object({
  label: z.string().max(100).optional(),
  address: addressSchema,
  notes: z.string().max(2000).optional(),
  isPrimary: z.boolean().default(false),
});
