import { z } from 'zod';
import { toCents } from '@/rules';
import { insertRow, updateRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest } from './refusal';

export const maintenancePlanRoutes: Route[] = [
  ['POST', '/maintenance-plans', 'services:write', addPlan],
  ['PATCH', '/maintenance-plans/:planId', 'services:write', changePlan],
  ['DELETE', '/maintenance-plans/:planId', 'services:write', deletePlan],
];

const planForm = z.object({
  name: z.string().trim(),
  description: z.string().trim(),
  /** In major units. */
  price: z.string(),
  billingInterval: z.enum(['monthly', 'quarterly', 'yearly']),
  visitIntervalMonths: z.number(),
  visitSummary: z.string().trim(),
  discountPercent: z.number(),
  discountJobLimit: z.string(),
  termMonths: z.number(),
  isActive: z.boolean(),
});

async function readPlan(call: MemberCall) {
  const plan = await readBody(call, planForm);
  const { name, price, visitIntervalMonths, discountPercent, discountJobLimit, termMonths } = plan;
  const limit = discountJobLimit === '' ? null : Number(discountJobLimit);
  if (name === '') throw badRequest('errors.maintenancePlans.nameRequired');
  if (!/^\d+(\.\d+)?$/.test(price)) throw badRequest('errors.maintenancePlans.priceZeroOrMore');
  if (!isWhole(visitIntervalMonths, 24)) throw badRequest('errors.maintenancePlans.visitRange');
  if (!isWhole(termMonths, 60)) throw badRequest('errors.maintenancePlans.termRange');
  if (!(discountPercent >= 0 && discountPercent <= 100)) {
    throw badRequest('errors.maintenancePlans.discountRange');
  }
  if (limit !== null && !isWhole(limit, 999)) {
    throw badRequest('errors.maintenancePlans.discountedJobsRange');
  }
  return {
    name,
    description: plan.description || null,
    price_cents: toCents(Number(price)),
    billing_interval: plan.billingInterval,
    visit_interval_months: visitIntervalMonths,
    visit_summary: plan.visitSummary || null,
    discount_percent: discountPercent,
    discount_job_limit: limit,
    term_months: termMonths,
    is_active: plan.isActive,
  };
}

const isWhole = (number: number, most: number) => Number.isInteger(number) && number >= 1 && number <= most;

async function addPlan(call: MemberCall) {
  const plan = await readPlan(call);
  await insertRow(call.db, 'maintenance_plans', { business_id: call.member.businessId, ...plan });
}

async function changePlan(call: MemberCall) {
  const { id } = await findRow(call, 'maintenance_plans', call.id('planId'));
  await updateRow(call.db, 'maintenance_plans', id, await readPlan(call));
}

/** Agreements made from it go on. */
async function deletePlan(call: MemberCall) {
  const { id } = await findRow(call, 'maintenance_plans', call.id('planId'));
  await call.db.query(`delete from maintenance_plans where id = $1`, [id]);
}
