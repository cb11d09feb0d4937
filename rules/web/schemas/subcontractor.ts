/*
 * Checks the details of a subcontractor and of one put on a job; an optional field may be left
 * out, but an empty string as email or date is refused.
 */
import { z } from 'zod';

export const subcontractorSchema = z.object({
  name: z.string().min(1).max(200),
  companyName: z.string().max(200).optional(),
  email: z.email().optional(),
  phone: z.string().max(50).optional(),
  trade: z.string().max(200).optional(),
  hourlyRate: z.number().nonnegative().optional(),
  dayRate: z.number().nonnegative().optional(),
  insuranceExpiresOn: z
    .string()
    .regex(/^\d{4}-\d{2}-\d{2}$/, 'errors.validation.dateFormat')
    .optional(),
  notes: z.string().max(2000).optional(),
});

/**
 * An agreedCost left out is read as 0, so code after the parsing needs no check for undefined.
 */
export const jobSubcontractorSchema = z.object({
  subcontractorId: z.guid(),
  agreedCost: z.number().nonnegative().default(0),
  notes: z.string().max(2000).optional(),
});
