import { z } from 'zod';
import { message } from '@/i18n';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest, Refusal } from './refusal';

export const bundleRoutes: Route[] = [
  ['POST', '/bundles', 'bundles:write', addBundle],
  ['PATCH', '/bundles/:bundleId', 'bundles:write', changeBundle],
  ['DELETE', '/bundles/:bundleId', 'bundles:write', setOffered],
];

const bundleForm = z.object({
  name: z.string().trim(),
  customerFacingDescription: z.string().trim(),
  items: z.array(
    z.looseObject({
      type: z.enum(['material', 'product', 'service']),
      id: z.uuid(),
      name: z.string(),
      quantity: z.number(),
      unitPrice: z.number(),
    }),
  ),
  maintenancePlanId: z.uuid().nullable(),
  planDiscountPercent: z.number(),
});

async function readBundle(call: MemberCall) {
  const bundle = await readBody(call, bundleForm);
  const { name, customerFacingDescription, items, maintenancePlanId, planDiscountPercent } = bundle;
  if (name === '') throw badRequest('errors.bundles.nameRequired');
  if (items.length === 0) throw badRequest('errors.bundles.componentRequired');
  if (maintenancePlanId) {
    const plan = await call.db.query(`select 1 from maintenance_plans where id = $1 and business_id = $2`, [
      maintenancePlanId,
      call.member.businessId,
    ]);
    if (plan.length === 0) throw new Refusal(404, message('mobile.gone.plan'));
  }
  const description = customerFacingDescription || null;
  return [name, description, JSON.stringify(items), maintenancePlanId, planDiscountPercent];
}

async function addBundle(call: MemberCall) {
  await call.db.query(
    `insert into bundles (business_id, name, customer_facing_description, items, maintenance_plan_id,
       plan_discount_percent) values ($1, $2, $3, $4, $5, $6)`,
    [call.member.businessId, ...(await readBundle(call))],
  );
  return undefined;
}

async function changeBundle(call: MemberCall) {
  const changed = await call.db.query(
    `update bundles set name = $3, customer_facing_description = $4, items = $5, maintenance_plan_id = $6,
       plan_discount_percent = $7 where id = $1 and business_id = $2 returning id`,
    [call.id('bundleId'), call.member.businessId, ...(await readBundle(call))],
  );
  return refuseNone(changed);
}

async function setOffered(call: MemberCall) {
  const { active } = await readBody(call, z.object({ active: z.boolean() }));
  const changed = await call.db.query(
    `update bundles set is_active = $3 where id = $1 and business_id = $2 returning id`,
    [call.id('bundleId'), call.member.businessId, active],
  );
  return refuseNone(changed);
}

function refuseNone(changed: object[]): undefined {
  if (changed.length === 0) throw new Refusal(404, message('mobile.gone.bundle'));
}
