import { z } from 'zod';
import { insertRow, updateRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest } from './refusal';
import { pricedFields } from './sales-documents';

export const estimateTemplateRoutes: Route[] = [
  ['POST', '/estimate-templates', 'estimates:write', addTemplate],
  ['PATCH', '/estimate-templates/:templateId', 'estimates:write', changeTemplate],
  ['DELETE', '/estimate-templates/:templateId', 'estimates:write', deleteTemplate],
];

const templateForm = z.object({ ...pricedFields, name: z.string().trim() });

async function addTemplate(call: MemberCall) {
  const { name, lineItems, discount, taxRatePercent } = await readBody(call, templateForm);
  if (name === '') throw badRequest('errors.common.nameRequired');
  const { id } = await insertRow(call.db, 'estimate_templates', {
    business_id: call.member.businessId,
    name,
    line_items: lineItems,
    discount,
    tax_rate: taxRatePercent / 100,
  });
  return { id };
}

/** A field that the body leaves out keeps its value. */
async function changeTemplate(call: MemberCall) {
  const change = await readBody(call, templateForm.partial());
  const stored = await findTemplate(call);
  if (change.name === '') throw badRequest('errors.common.nameRequired');
  await updateRow(call.db, 'estimate_templates', stored.id, {
    name: change.name ?? stored.name,
    line_items: change.lineItems ?? stored.line_items,
    discount: change.discount ?? stored.discount,
    tax_rate: change.taxRatePercent === undefined ? stored.tax_rate : change.taxRatePercent / 100,
  });
}

async function deleteTemplate(call: MemberCall) {
  await call.db.query(`delete from estimate_templates where id = $1`, [(await findTemplate(call)).id]);
}

const findTemplate = (call: MemberCall) => findRow(call, 'estimate_templates', call.id('templateId'));
