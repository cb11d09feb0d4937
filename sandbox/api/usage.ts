import { z } from 'zod';
import { message } from '@/i18n';
import { roundQuantity } from '@/rules';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob } from './job';
import { badRequest, Refusal } from './refusal';
import { changeStock, defaultLocation, type StockKind } from './stock';

export const usageRoutes: Route[] = [
  ['POST', '/jobs/:jobId/usage', 'jobs:write', recordUsage],
  ['DELETE', '/jobs/:jobId/usage/:usageId', 'jobs:write', removeUsage],
];

/** What is written down of the catalogue's prices, which may change later. */
const PRICES = {
  material: { unit_cost_at_use: 'unit_cost' },
  product: { unit_cost_at_use: 'cost_price', unit_price_at_use: 'unit_price' },
  service: { unit_price_at_use: 'default_price' },
} as const;
const GONE = {
  material: 'errors.jobs.materialGone',
  product: 'errors.jobs.productGone',
  service: 'errors.jobs.serviceGone',
} as const;
const kinds = z.enum(['material', 'product', 'service']);

const usage = z.object({ itemId: z.string(), quantity: z.number() });

async function recordUsage(call: MemberCall) {
  const { itemId, quantity } = await readBody(call, usage);
  const [word, id] = itemId.split(':');
  const kind = kinds.safeParse(word).data;
  if (!kind || !z.uuid().safeParse(id).success) throw badRequest('errors.jobs.itemAndQuantity');
  if (quantity <= 0) throw badRequest('errors.mobileApi.quantityAboveZero');

  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const prices = Object.values(PRICES[kind]).map((price) => `coalesce(${price}, 0)`);
    const [used] = await sql.query<Used>(
      `insert into job_${kind}s_used (job_id, ${kind}_id, quantity, ${Object.keys(PRICES[kind])})
       select $1, id, $2, ${prices} from ${kind}s where id = $3 and business_id = $4
       returning id, ${kind}_id as item_id, quantity`,
      [job.id, quantity, id, call.member.businessId],
    );
    if (!used) throw new Refusal(404, message(GONE[kind]));
    return kind === 'service' ? {} : { warning: await takeFromStock(call, sql, kind, used) };
  });
}

interface Used {
  id: string;
  item_id: string;
  quantity: number;
}

/** What is used is used: the stock may be wrong, and then somebody should look. */
async function takeFromStock(call: MemberCall, sql: Sql, kind: StockKind, used: Used) {
  const { item_id: itemId, quantity } = used;
  const place =
    (await ownVanWith(call, sql, kind, itemId)) ?? (await defaultLocation(sql, call.member.businessId));
  await sql.query(`insert into service.usage_places (usage_id, warehouse_id) values ($1, $2)`, [
    used.id,
    place,
  ]);
  const item = await changeStock(sql, kind, itemId, -quantity, place);
  if (!item || item.total >= 0) return undefined;
  return `“${item.name}”: ${quantity} used, but only ${roundQuantity(item.total + quantity)} on hand.`;
}

/** The stock location of the van that the member drives, when some of the item lies there. */
async function ownVanWith({ member }: MemberCall, sql: Sql, kind: StockKind, itemId: string) {
  const [van] = await sql.query<{ id: string }>(
    `select warehouses.id from vehicles join warehouses on vehicle_id = vehicles.id
     join ${kind}_stock_locations on warehouse_id = warehouses.id
     where assigned_team_member_id = $1 and ${kind}_id = $2 and quantity_on_hand > 0
     order by vehicles.name, warehouses.id limit 1`,
    [member.id, itemId],
  );
  return van?.id;
}

async function removeUsage(call: MemberCall) {
  const kind = kinds.safeParse(call.query.get('kind')).data;
  if (!kind) throw badRequest('errors.mobileApi.sayItemKind');
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const [removed] = await sql.query<{ item_id: string | null; quantity: number }>(
      `delete from job_${kind}s_used where id = $1 and job_id = $2 returning ${kind}_id as item_id, quantity`,
      [call.id('usageId'), job.id],
    );
    if (removed?.item_id && kind !== 'service') {
      const [from] = await sql.query<{ warehouse_id: string }>(
        `delete from service.usage_places where usage_id = $1 returning warehouse_id`,
        [call.id('usageId')],
      );
      await changeStock(sql, kind, removed.item_id, removed.quantity, from?.warehouse_id);
    }
  });
}
