import { z } from 'zod';
import { message } from '@/i18n';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest, Refusal } from './refusal';
import { pricedFields } from './sales-documents';

export const estimateTemplateRoutes: Route[] = [
  ['POST', '/estimate-templates', 'estimates:write', addTemplate],
  ['PATCH', '/estimate-templates/:templateId', 'estimates:write', changeTemplate],
  ['DELETE', '/estimate-templates/:templateId', 'estimates:write', deleteTemplate],
];

const templateForm = z.object({ ...pricedFields, name: z.string().trim() });
type Template = Partial<z.infer<typeof templateForm>>;

async function addTemplate(call: MemberCall) {
  const template = await readBody(call, templateForm);
  return call.db.transaction(async (sql) => {
    const [row] = await sql.query<{ id: string }>(
      `insert into estimate_templates (business_id, name) values ($1, '') returning id`,
      [call.member.businessId],
    );
    if (row) await write(sql, row.id, template);
    return row;
  });
}

/** A field that the body leaves out keeps its value. */
async function changeTemplate(call: MemberCall) {
  const template = await readBody(call, templateForm.partial());
  return call.db.transaction(async (sql) => {
    await write(sql, await findTemplate(call, sql), template);
    return undefined;
  });
}

async function deleteTemplate(call: MemberCall) {
  await call.db.query(`delete from estimate_templates where id = $1`, [await findTemplate(call, call.db)]);
  return undefined;
}

async function write(sql: Sql, id: string, template: Template) {
  const { name, lineItems, discount, taxRatePercent, taxTreatment } = template;
  if (name === '') throw badRequest('errors.common.nameRequired');
  await sql.query(
    `update estimate_templates set name = coalesce($2, name), line_items = coalesce($3, line_items),
       discount = coalesce($4, discount), tax_rate = coalesce($5::numeric / 100, tax_rate)
     where id = $1`,
    [id, name, lineItems && JSON.stringify(lineItems), discount, taxRatePercent],
  );
  if (!taxTreatment) return;
  await sql.query(
    `insert into service.estimate_templates (template_id, tax_treatment) values ($1, $2)
     on conflict (template_id) do update set tax_treatment = excluded.tax_treatment`,
    [id, taxTreatment],
  );
}

async function findTemplate(call: MemberCall, sql: Sql): Promise<string> {
  const [template] = await sql.query<{ id: string }>(
    `select id from estimate_templates where id = $1 and business_id = $2`,
    [call.id('templateId'), call.member.businessId],
  );
  if (!template) throw new Refusal(404, message('mobile.gone.template'));
  return template.id;
}
