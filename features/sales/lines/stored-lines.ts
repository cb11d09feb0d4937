import { z } from 'zod';
import type { LineItem } from '@/rules';

const optional = <Schema extends z.ZodType>(schema: Schema) => schema.nullish().catch(null);

const storedLine = z.object({
  description: z.string().catch(''),
  quantity: z.coerce.number().catch(0),
  unitPrice: z.coerce.number().catch(0),
  taxable: z.boolean().catch(true),
  taxRate: optional(z.number()),
  taxRateId: optional(z.string()),
  bundleId: optional(z.string()),
  optional: optional(z.boolean()),
  optionGroup: optional(z.string()),
});

const storedLines = z.array(storedLine).catch([]);

/** The lines of a document as the service stores them; none for anything else. */
export const readLines = (stored: unknown): LineItem[] => storedLines.parse(stored);
