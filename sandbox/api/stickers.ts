/*
 * Draws QR codes as SVG for labels: a stock item's code holds its barcode, a piece of equipment's
 * holds a link to its page.
 */
import { message } from '@/i18n';
import { drawQrCode } from '../qr-code';
import type { MemberCall, Route } from './frame';
import { findRow } from './own-row';
import { Refusal } from './refusal';

export const stickerRoutes: Route[] = [
  ['GET', '/stock-label/materials/:itemId', 'member', (call: MemberCall) => stockLabel(call, 'materials')],
  ['GET', '/stock-label/products/:itemId', 'member', (call: MemberCall) => stockLabel(call, 'products')],
  ['GET', '/equipment/:equipmentId/qr', 'member', equipmentLabel],
];

async function stockLabel(call: MemberCall, table: 'materials' | 'products') {
  const { barcode, name } = await findRow(call, table, call.id('itemId'));
  // An empty barcode is refused just like a missing one, since there would be nothing to encode.
  if (!barcode) throw new Refusal(404, message('errors.mobileApi.noCodeOnItem'));
  return { svg: drawQrCode(barcode), barcode, name };
}

async function equipmentLabel(call: MemberCall) {
  const { id, name } = await findRow(call, 'customer_equipment', call.id('equipmentId'));
  // The link takes the origin the request came in on, so a label leads back to that same host.
  const target = `${new URL(call.request.url).origin}/asset/${id}`;
  return { svg: drawQrCode(target), name, target };
}
