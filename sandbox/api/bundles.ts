import { z } from 'zod';
import { insertRow, updateRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest } from './refusal';

export const bundleRoutes: Route[] = [
  ['POST', '/bundles', 'bundles:write', addBundle],
  ['PATCH', '/bundles/:bundleId', 'bundles:write', changeBundle],
  ['DELETE', '/bundles/:bundleId', 'bundles:write', setOffered],
];

const item = z.object({
  type: z.enum(['material', 'product', 'service']),
  id: z.uuid(),
  name: z.string(),
  quantity: z.number(),
  unitPrice: z.number(),
});

const bundleForm = z.object({
  name: z.string().trim(),
  customerFacingDescription: z.string().trim(),
  items: z.array(item.catchall(z.json())),
  maintenancePlanId: z.uuid().nullable(),
  planDiscountPercent: z.number(),
});

async function readBundle(call: MemberCall) {
  const bundle = await readBody(call, bundleForm);
  if (bundle.name === '') throw badRequest('errors.bundles.nameRequired');
  if (bundle.items.length === 0) throw badRequest('errors.bundles.componentRequired');
  if (bundle.maintenancePlanId) await findRow(call, 'maintenance_plans', bundle.maintenancePlanId);
  return {
    name: bundle.name,
    customer_facing_description: bundle.customerFacingDescription || null,
    items: bundle.items,
    maintenance_plan_id: bundle.maintenancePlanId,
    plan_discount_percent: bundle.planDiscountPercent,
  };
}

async function addBundle(call: MemberCall) {
  await insertRow(call.db, 'bundles', { business_id: call.member.businessId, ...(await readBundle(call)) });
}

async function changeBundle(call: MemberCall) {
  const { id } = await findRow(call, 'bundles', call.id('bundleId'));
  await updateRow(call.db, 'bundles', id, await readBundle(call));
}

async function setOffered(call: MemberCall) {
  const { active } = await readBody(call, z.object({ active: z.boolean() }));
  const { id } = await findRow(call, 'bundles', call.id('bundleId'));
  await updateRow(call.db, 'bundles', id, { is_active: active });
}
