import { z } from 'zod';
import { applyMarkup, firstIssueMessage, normaliseBarcode, roundQuantity } from '@/rules';
import { materialSchema, productSchema, serviceSchema, supplierSchema } from '@/rules/web';
import type { Sql } from '../database';
import { updateRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';
import { changeStock } from './stock';

const FORMS = {
  material: materialSchema,
  product: productSchema,
  service: serviceSchema,
  supplier: supplierSchema,
};
type Kind = keyof typeof FORMS;

export const catalogueRoutes: Route[] = (['material', 'product', 'service', 'supplier'] as const).flatMap(
  (kind): Route[] => {
    const permission = kind === 'service' ? 'services:write' : 'inventory:write';
    return [
      ['POST', `/catalogue/${kind}`, permission, (call: MemberCall) => addItem(call, kind)],
      ['PATCH', `/catalogue/${kind}/:itemId`, permission, (call: MemberCall) => changeItem(call, kind)],
      ['DELETE', `/catalogue/${kind}/:itemId`, permission, (call: MemberCall) => setActive(call, kind)],
    ];
  },
);

async function addItem(call: MemberCall, kind: Kind) {
  const item = { business_id: call.member.businessId, ...(await readItem(call, kind)) };
  const columns = Object.keys(item);
  await call.db.query(
    `insert into ${kind}s (${columns}) select ${columns} from jsonb_populate_record(null::${kind}s, $1)`,
    [JSON.stringify(item)],
  );
}

const stockChange = z.object({ stockDelta: z.number() });

async function changeItem(call: MemberCall, kind: Kind) {
  const sent: unknown = await call.request.clone().json();
  if (typeof sent === 'object' && sent && 'stockDelta' in sent) return adjustStock(call, kind);
  const columns = await readItem(call, kind);
  const names = Object.keys(columns);
  await call.db.query(
    `update ${kind}s set (${names}) = (select ${names} from jsonb_populate_record(null::${kind}s, $2))
     where id = $1`,
    [(await findItem(call, kind)).id, JSON.stringify(columns)],
  );
}

async function adjustStock(call: MemberCall, kind: Kind) {
  const { stockDelta } = await readBody(call, stockChange);
  if (kind !== 'material' && kind !== 'product') throw badRequest('errors.mobileApi.onlyStockAdjustable');
  if (stockDelta === 0) throw badRequest('errors.catalogue.nonZeroAmount');
  return call.db.transaction(async (sql) => {
    const { id } = await findItem(call, kind, sql);
    const item = await changeStock(sql, kind, id, stockDelta);
    // What was used on jobs may have left it below nothing: that must not keep anybody from putting stock in.
    if (stockDelta < 0 && item && item.left < 0) {
      throw new Refusal(409, `There are only ${roundQuantity(item.left - stockDelta)} in the main store.`);
    }
    return { quantityOnHand: item?.total ?? null };
  });
}

/** Nothing is deleted: jobs and invoices still name it. */
async function setActive(call: MemberCall, kind: Kind) {
  const { active } = await readBody(call, z.object({ active: z.boolean() }));
  await updateRow(call.db, `${kind}s`, (await findItem(call, kind)).id, { is_active: active });
}

const findItem = (call: MemberCall, kind: Kind, sql?: Sql) =>
  findRow(call, `${kind}s`, call.id('itemId'), sql);

type Values = Record<string, unknown>;

/** The sent form as the row's columns. It is always whole: what is empty is cleared, or has its default. */
async function readItem(call: MemberCall, kind: Kind): Promise<Values> {
  const { shape } = FORMS[kind];
  const names = Object.keys(shape);
  const sent = await readBody(
    call,
    z.object(Object.fromEntries(names.map((name) => [name, z.union([z.string(), z.boolean()]).optional()]))),
  );
  const filled = Object.entries(sent)
    .map(([name, value]) => [name, readValue(name, value)])
    .filter(([, value]) => value !== '');
  const item = FORMS[kind].safeParse(Object.fromEntries(filled));
  if (!item.success) throw new Refusal(400, firstIssueMessage(item.error));
  const values: Values = item.data;
  if (values.supplierId) await findRow(call, 'suppliers', String(values.supplierId));
  if (values.taxRateId) await findRow(call, 'business_tax_rates', String(values.taxRateId));
  const row = Object.fromEntries(names.map((name) => [columnOf(name), values[name] ?? null]));
  return 'barcode' in row ? priced({ ...row, barcode: normaliseBarcode(values.barcode?.toString()) }) : row;
}

const columnOf = (name: string) => name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);

const NUMBERS = /cost|price$|^reorderPoint|^markupValue/i;

/** Numbers come as texts. One that can't be read stays a text, which the form's rules refuse. */
function readValue(name: string, sent: unknown) {
  const value = typeof sent === 'string' ? sent.trim() : sent;
  return NUMBERS.test(name) && /^-?(\d+\.?\d*|\.\d+)$/.test(String(value)) ? Number(value) : value;
}

/** With a markup the sell price follows the cost, whatever was typed for it. */
function priced(row: Values): Values {
  const { markup_type: kind, markup_value: value } = row;
  if (!kind || value === null) return { ...row, markup_type: null, markup_value: null };
  const [cost, price] = 'unit_cost' in row ? ['unit_cost', 'retail_price'] : ['cost_price', 'unit_price'];
  return { ...row, [price]: applyMarkup(Number(row[cost]), String(kind), Number(value)) };
}
