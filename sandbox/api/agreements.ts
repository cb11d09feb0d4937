import { z } from 'zod';
import { discountedPlanPriceCents, initialSchedule, type LineItem, zonedToday } from '@/rules';
import type { Sql } from '../database';
import { updateRow } from '../rows';
import { findCustomer } from './customers';
import { type MemberCall, type Route, readBody } from './frame';
import { zoneOf } from './job';
import { siteOf } from './jobs';
import { findRow } from './own-row';

export const agreementRoutes: Route[] = [
  ['POST', '/agreements', 'customers:write', enrol],
  ['PATCH', '/agreements/:agreementId', 'customers:write', setAutoRenew],
  ['DELETE', '/agreements/:agreementId', 'customers:write', cancel],
];

const enrolment = z.object({
  planId: z.uuid(),
  startedOn: z.iso.date(),
  propertyId: z.uuid().nullable(),
  autoRenew: z.boolean(),
  customerId: z.uuid(),
});

async function enrol(call: MemberCall) {
  const { planId, startedOn, propertyId, autoRenew, customerId } = await readBody(call, enrolment);
  return call.db.transaction(async (sql) => {
    const customer = await findCustomer(call, customerId, sql);
    const plan = await findRow(call, 'maintenance_plans', planId, sql);
    if (propertyId) await siteOf(sql, customer.id, propertyId);
    await signUp(sql, customer.id, plan, { status: 'active', startedOn, autoRenew });
  });
}

/** Puts the customer on the plans of the approved bundles; cover starts when the work is done. */
export async function agreeOnPlans(sql: Sql, businessId: string, customerId: string, lines: LineItem[]) {
  const bundleIds = lines.flatMap(({ bundleId }) => bundleId ?? []);
  const plans = await sql.query<Plan & { plan_discount_percent: number }>(
    `select distinct on (p.id) p.*, b.plan_discount_percent
     from bundles b join maintenance_plans p on p.id = b.maintenance_plan_id
     where b.business_id = $1 and b.id::text = any($2)
     order by p.id, b.plan_discount_percent desc`,
    [businessId, bundleIds],
  );
  const startedOn = zonedToday(await zoneOf(sql, businessId));
  for (const { plan_discount_percent: percent, ...plan } of plans) {
    const price_cents = discountedPlanPriceCents(plan.price_cents, percent);
    await signUp(
      sql,
      customerId,
      { ...plan, price_cents },
      { status: 'pending', startedOn, autoRenew: true },
    );
  }
}

interface Plan {
  id: string;
  price_cents: number;
  visit_interval_months: number;
  term_months: number;
}

interface Start {
  status: 'active' | 'pending';
  startedOn: string;
  autoRenew: boolean;
}

/** An agreement has its own copy of the terms: who changes the plan later changes none that is signed. */
async function signUp(sql: Sql, customerId: string, plan: Plan, { status, startedOn, autoRenew }: Start) {
  const { nextVisitOn, nextInvoiceOn, renewsOn } = initialSchedule({
    startedOn,
    visitIntervalMonths: plan.visit_interval_months,
    termMonths: plan.term_months,
  });
  const isActive = status === 'active';
  await sql.query(
    `insert into customer_maintenance_plans (business_id, customer_id, plan_id, plan_name, price_cents,
       billing_interval, visit_interval_months, visit_summary, discount_percent, term_months, status,
       started_on, renews_on, auto_renew, next_visit_on, next_invoice_on)
     select business_id, $2, id, name, $3, billing_interval, visit_interval_months, visit_summary,
       discount_percent, term_months, $4, $5, $6, $7, $8, $9
     from maintenance_plans where id = $1`,
    [
      plan.id,
      customerId,
      plan.price_cents,
      status,
      startedOn,
      renewsOn,
      autoRenew,
      isActive ? nextVisitOn : null,
      isActive ? nextInvoiceOn : null,
    ],
  );
}

async function setAutoRenew(call: MemberCall) {
  const { autoRenew } = await readBody(call, z.object({ autoRenew: z.boolean() }));
  await updateRow(call.db, 'customer_maintenance_plans', (await findAgreement(call)).id, {
    auto_renew: autoRenew,
  });
}

/** One that has ended already stays as it ended. */
async function cancel(call: MemberCall) {
  const { reason } = await readBody(call, z.object({ reason: z.string().trim() }));
  await call.db.query(
    `update customer_maintenance_plans set status = 'cancelled', cancellation_reason = $2, renews_on = $3,
       next_visit_on = null, next_invoice_on = null
     where id = $1 and status in ('pending', 'active')`,
    [
      (await findAgreement(call)).id,
      reason || null,
      zonedToday(await zoneOf(call.db, call.member.businessId)),
    ],
  );
}

const findAgreement = (call: MemberCall) =>
  findRow(call, 'customer_maintenance_plans', call.id('agreementId'));
