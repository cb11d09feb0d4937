import { z } from 'zod';
import { message, translateNow } from '@/i18n';
import type { PurchaseOrderLine } from '@/rules';
import { firstIssueMessage } from '@/rules/schemas';
import { purchaseOrderSchema } from '@/rules/web';
import type { Sql } from '../database';
import { demand, type MemberCall, type Route, readBody } from './frame';
import { Refusal } from './refusal';
import { changeStock } from './stock';
import { findLocation, findStockItem } from './warehouses';

export const purchasingRoutes: Route[] = [
  ['POST', '/purchase-orders', 'purchaseOrders:create', addOrder],
  ['PATCH', '/purchase-orders/:orderId', 'member', changeOrder],
  ['PATCH', '/supplier-invoices/:billId', 'purchaseOrders:edit', changeBill],
  ['DELETE', '/supplier-invoices/:billId', 'purchaseOrders:delete', removeBill],
];

const sentOrder = z.object({
  supplierId: z.unknown().optional(),
  warehouseId: z.unknown().optional(),
  lineItems: z.unknown().optional(),
  notes: z.unknown().optional(),
  send: z.boolean(),
});

async function addOrder(call: MemberCall) {
  const { send, ...sent } = await readBody(call, sentOrder);
  const form = purchaseOrderSchema.safeParse(sent);
  if (!form.success) throw new Refusal(400, firstIssueMessage(form.error));
  const { supplierId, warehouseId, lineItems, notes } = form.data;

  return call.db.transaction(async (sql) => {
    const [supplier] = await sql.query<{ email: string | null }>(
      `select coalesce(nullif(order_email, ''), nullif(email, '')) as email from suppliers
       where id = $1 and business_id = $2`,
      [supplierId, call.member.businessId],
    );
    if (!supplier) throw new Refusal(404, message('mobile.gone.catalogueItem'));
    if (warehouseId) await findLocation(call, sql, warehouseId);
    for (const { materialId } of lineItems) {
      if (materialId) await findStockItem(call, sql, 'material', materialId);
    }
    const isSent = send && supplier.email !== null;
    const [added] = await sql.query<{ id: string }>(
      `insert into purchase_orders (business_id, supplier_id, warehouse_id, line_items, notes, status, ordered_at)
       values ($1, $2, $3, $4, $5, $6, case when $6 = 'ordered' then now() end) returning id`,
      [
        call.member.businessId,
        supplierId,
        warehouseId,
        JSON.stringify(lineItems),
        notes,
        isSent ? 'ordered' : 'draft',
      ],
    );
    if (isSent) {
      await sql.query(`insert into service.sent_orders (purchase_order_id, email) values ($1, $2)`, [
        added?.id,
        supplier.email,
      ]);
    }
    const sendError = translateNow('errors.purchaseOrders.supplierHasNoEmail');
    return { id: added?.id, ...(send && !isSent && { sendError }) };
  });
}

/** From which statuses an order may come to this one, and what is written down then. */
const STEPS = {
  draft: { from: [], at: null },
  ordered: { from: ['draft'], at: 'ordered_at' },
  received: { from: ['ordered'], at: 'received_at' },
  cancelled: { from: ['draft', 'ordered'], at: null },
} as const;

async function changeOrder(call: MemberCall) {
  const { status } = await readBody(
    call,
    z.object({ status: z.enum(['draft', 'ordered', 'received', 'cancelled']) }),
  );
  demand(call.member, status === 'cancelled' ? 'purchaseOrders:delete' : 'purchaseOrders:edit');
  const { from, at } = STEPS[status];
  return call.db.transaction(async (sql) => {
    const own = [call.id('orderId'), call.member.businessId];
    // Tested and changed in one: of two who receive an order only one puts the goods into stock.
    const [changed] = await sql.query<{
      warehouse_id: string | null;
      line_items: PurchaseOrderLine[] | null;
    }>(
      `update purchase_orders set status = $3 ${at ? `, ${at} = now()` : ''}
       where id = $1 and business_id = $2 and status = any ($4) returning warehouse_id, line_items`,
      [...own, status, from],
    );
    if (!changed) throw await refusalOf(sql, own);
    if (status === 'received') await putIntoStock(sql, changed);
    return undefined;
  });
}

async function refusalOf(sql: Sql, own: string[]) {
  const [found] = await sql.query<{ status: string }>(
    `select status from purchase_orders where id = $1 and business_id = $2`,
    own,
  );
  if (!found) return new Refusal(404, message('errors.purchaseOrders.gone'));
  return new Refusal(409, `This order is ${found.status} by now.`);
}

interface Delivery {
  warehouse_id: string | null;
  line_items: PurchaseOrderLine[] | null;
}

async function putIntoStock(sql: Sql, { warehouse_id: place, line_items: lines }: Delivery) {
  for (const { materialId, quantity } of lines ?? []) {
    if (materialId) await changeStock(sql, 'material', materialId, quantity, place ?? undefined);
  }
}

async function changeBill(call: MemberCall) {
  const status = z.enum(['awaiting_payment', 'disputed', 'paid', 'void']);
  const body = await readBody(call, z.object({ status }));
  const changed = await call.db.query(
    `update supplier_invoices set status = $3 where id = $1 and business_id = $2 returning id`,
    [call.id('billId'), call.member.businessId, body.status],
  );
  return refuseNone(changed);
}

async function removeBill(call: MemberCall) {
  const removed = await call.db.query(
    `delete from supplier_invoices where id = $1 and business_id = $2 returning id`,
    [call.id('billId'), call.member.businessId],
  );
  return refuseNone(removed);
}

function refuseNone(changed: object[]): undefined {
  if (changed.length === 0) throw new Refusal(404, message('mobile.gone.supplierInvoice'));
}
