/*
 * Takes purchase orders from draft to stock and keeps the status of supplier invoices. A new order
 * is checked against the form's rules and stored with its lines as JSON; later calls only move its
 * status along STEPS, and the move to received is what changes the stock. Status and stock change
 * in one transaction, so neither stands without the other. Supplier invoices have no such steps:
 * they are looked up, then updated or deleted.
 */
import { z } from 'zod';
import { message, translateNow } from '@/i18n';
import { firstIssueMessage, type PurchaseOrderLine } from '@/rules';
import { purchaseOrderSchema } from '@/rules/web';
import type { Sql } from '../database';
import { insertRow, updateRow } from '../rows';
import { demand, type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';
import { changeStock } from './stock';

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

/**
 * Matches a line whose quantity is a number of zero or less. A missing quantity, or one sent as
 * text, doesn't match and is left to purchaseOrderSchema.
 */
const emptyLine = z.object({ quantity: z.number().max(0) });

async function addOrder(call: MemberCall) {
  const { send, ...sent } = await readBody(call, sentOrder);
  // Lines are looked at one by one before the form is, so that this mistake gets its own message:
  // quantities 2 and 0 are refused here. Anything but a list counts as no lines, which leaves the
  // complaint to the form.
  const lines = z.array(z.unknown()).catch([]).parse(sent.lineItems);
  if (lines.some((line) => emptyLine.safeParse(line).success)) {
    throw badRequest('errors.mobileApi.quantityAboveZero');
  }
  const form = purchaseOrderSchema.safeParse(sent);
  if (!form.success) throw new Refusal(400, firstIssueMessage(form.error));
  const { supplierId, warehouseId, lineItems, notes } = form.data;

  return call.db.transaction(async (sql) => {
    const supplier = await findRow(call, 'suppliers', supplierId, sql);
    if (warehouseId) await findRow(call, 'warehouses', warehouseId, sql);
    for (const { materialId } of lineItems) {
      if (materialId) await findRow(call, 'materials', materialId, sql);
    }
    // Status and ordered_at hang on this one flag, so they agree. An empty address counts as none:
    // the order is then kept as a draft, even if it was to be sent.
    const isSent = send && Boolean(supplier.order_email || supplier.email);
    const { id } = await insertRow(sql, 'purchase_orders', {
      business_id: call.member.businessId,
      supplier_id: supplierId,
      warehouse_id: warehouseId,
      line_items: lineItems,
      notes,
      status: isSent ? 'ordered' : 'draft',
      ordered_at: isSent ? new Date().toISOString() : null,
    });
    const sendError = translateNow('errors.purchaseOrders.supplierHasNoEmail');
    // The order exists either way; sendError comes along only if sending was asked for and the
    // supplier has no address.
    return { id, ...(send && !isSent && { sendError }) };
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
  // The route lets any member in, since the right that is needed depends on the status in the
  // body.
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
    // No row came back, either because the business has no such order or because its status isn't
    // in `from`. Nothing leads to draft: its empty list matches no order.
    if (!changed) throw await refusalOf(sql, own);
    if (status === 'received') await putIntoStock(sql, changed);
  });
}

/**
 * Returns the refusal for the caller to throw. A draft that is to be received, say, fails the
 * update, is found here as draft and gives a 409.
 */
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
    // Lines without a material, such as ones written by hand, leave the stock alone. An order
    // without a warehouse passes undefined, not null.
    if (materialId) await changeStock(sql, 'material', materialId, quantity, place ?? undefined);
  }
}

async function changeBill(call: MemberCall) {
  const status = z.enum(['awaiting_payment', 'disputed', 'paid', 'void']);
  const change = await readBody(call, z.object({ status }));
  const { id } = await findRow(call, 'supplier_invoices', call.id('billId'));
  await updateRow(call.db, 'supplier_invoices', id, change);
}

async function removeBill(call: MemberCall) {
  const { id } = await findRow(call, 'supplier_invoices', call.id('billId'));
  // The statement goes by the id alone, so the lookup before it has to stay: only that one is
  // given the call.
  await call.db.query(`delete from supplier_invoices where id = $1`, [id]);
}
