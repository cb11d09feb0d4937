/*
 * Validates a job, the equipment used on it, and the line items that estimates and invoices share
 * with it, so a change to a line's rules affects all three documents.
 */
import { z } from 'zod';
import { JOB_DESCRIPTION_LIMIT, JOB_TITLE_LIMIT } from '../../mail-to-job';

/** A line that was typed keeps no tax rate of its own: the document's applies to it. */
export const lineItemSchema = z.object({
  description: z.string().min(1).max(500),
  quantity: z.number().positive(),
  unitPrice: z.number().nonnegative(),
  taxable: z.boolean().default(true),
  optional: z.boolean().optional(),
  optionGroup: z.string().min(1).max(100).optional(),
  bundleId: z.guid().optional(),
});

/**
 * Times must end in Z: one with +01:00 or a bare day is refused. The start and end are not
 * compared, so an end before the start passes. Lines may be empty here.
 */
export const jobSchema = z.object({
  customerId: z.guid(),
  propertyId: z.guid().optional(),
  tradeConfigId: z.guid(),
  workflowStageKey: z.string().min(1),
  title: z.string().min(1).max(JOB_TITLE_LIMIT),
  description: z.string().max(JOB_DESCRIPTION_LIMIT).optional(),
  scheduledStart: z.iso.datetime().optional(),
  scheduledEnd: z.iso.datetime().optional(),
  assignedTeamMemberIds: z.array(z.guid()).default([]),
  customFields: z.record(z.string(), z.unknown()).default({}),
  lineItems: z.array(lineItemSchema).default([]),
});

export const jobEquipmentUsedSchema = z.object({
  equipmentId: z.guid(),
  notes: z.string().max(2000).optional(),
});
