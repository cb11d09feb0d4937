/*
 * Validates the things a business buys and sells, namely services, suppliers, materials and
 * products, and the purchase orders it places. Names, prices and tax rates share one rule each, so
 * a change to one of those reaches every schema that uses it.
 */
import { z } from 'zod';

const name = z.string().min(1).max(200);
/**
 * Zero is allowed, and nothing is rounded to the cent here.
 */
const price = z.number().nonnegative();
/** None means the business's default rate. */
const taxRateId = z.guid().nullish();

export const markupTypeSchema = z.enum(['percent', 'flat']);

/**
 * An unknown pricing unit such as 'daily' is refused; a missing one becomes 'fixed'.
 */
export const serviceSchema = z.object({
  name,
  description: z.string().max(2000).optional(),
  category: z.string().max(100).optional(),
  defaultPrice: price.optional(),
  pricingUnit: z.enum(['fixed', 'hourly']).default('fixed'),
  isInternal: z.boolean().default(false),
  taxRateId,
});

export const supplierSchema = z.object({
  name,
  contactName: z.string().max(200).optional(),
  email: z.email().optional(),
  orderEmail: z.email().optional(),
  phone: z.string().max(50).optional(),
  notes: z.string().max(2000).optional(),
});

/**
 * The markup's type and value are checked apart, so a value of 20 passes without a type.
 */
export const materialSchema = z.object({
  supplierId: z.guid().optional(),
  name,
  sku: z.string().max(100).optional(),
  barcode: z.string().max(100).optional(),
  unit: z.string().min(1).max(50).default('each'),
  unitCost: price.default(0),
  retailPrice: price.default(0),
  markupType: markupTypeSchema.optional(),
  markupValue: z.number().nonnegative().optional(),
  reorderPoint: z.number().nonnegative().optional(),
  taxRateId,
});

export const productSchema = z.object({
  supplierId: z.guid().optional(),
  name,
  sku: z.string().max(100).optional(),
  barcode: z.string().max(100).optional(),
  description: z.string().max(2000).optional(),
  unitPrice: price.default(0),
  costPrice: price.default(0),
  markupType: markupTypeSchema.optional(),
  markupValue: z.number().nonnegative().optional(),
  reorderPoint: z.number().nonnegative().optional(),
  taxRateId,
});

/**
 * The material is free text, not necessarily an id: 'typed' passes. A quantity may be a fraction
 * but must be above zero.
 */
export const purchaseOrderLineItemSchema = z.object({
  materialId: z.string().optional(),
  description: z.string().min(1).max(200),
  quantity: z.number().positive(),
  unitCost: price,
});

export const purchaseOrderSchema = z.object({
  supplierId: z.guid(),
  warehouseId: z.guid().optional(),
  lineItems: z.array(purchaseOrderLineItemSchema).min(1),
  notes: z.string().max(2000).optional(),
});
