import { z } from 'zod';
import { message } from '@/i18n';
import { toCents } from '@/rules';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest, Refusal } from './refusal';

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

const COLUMNS = `name, description, price_cents, billing_interval, visit_interval_months, visit_summary,
  discount_percent, discount_job_limit, term_months, is_active`;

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
  return [
    name,
    plan.description || null,
    toCents(Number(price)),
    plan.billingInterval,
    visitIntervalMonths,
    plan.visitSummary || null,
    discountPercent,
    limit,
    termMonths,
    plan.isActive,
  ];
}

const isWhole = (number: number, most: number) => Number.isInteger(number) && number >= 1 && number <= most;

async function addPlan(call: MemberCall) {
  await call.db.query(
    `insert into maintenance_plans (business_id, ${COLUMNS})
     values ($1, $2, $3, $4, $5, $6, $7, $8, $9, $10, $11)`,
    [call.member.businessId, ...(await readPlan(call))],
  );
  return undefined;
}

async function changePlan(call: MemberCall) {
  const changed = await call.db.query(
    `update maintenance_plans set (${COLUMNS}) = ($3, $4, $5, $6, $7, $8, $9, $10, $11, $12)
     where id = $1 and business_id = $2 returning id`,
    [call.id('planId'), call.member.businessId, ...(await readPlan(call))],
  );
  return refuseNone(changed);
}

/** Agreements made from it go on. */
async function deletePlan(call: MemberCall) {
  const deleted = await call.db.query(
    `delete from maintenance_plans where id = $1 and business_id = $2 returning id`,
    [call.id('planId'), call.member.businessId],
  );
  return refuseNone(deleted);
}

function refuseNone(changed: object[]): undefined {
  if (changed.length === 0) throw new Refusal(404, message('errors.maintenancePlans.planGone'));
}
