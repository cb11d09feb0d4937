import { message } from '@/i18n';
import { drawQrCode } from '../qr-code';
import type { MemberCall, Route } from './frame';
import { Refusal } from './refusal';

export const stickerRoutes: Route[] = [
  ['GET', '/stock-label/materials/:itemId', 'member', (call: MemberCall) => stockLabel(call, 'materials')],
  ['GET', '/stock-label/products/:itemId', 'member', (call: MemberCall) => stockLabel(call, 'products')],
  ['GET', '/equipment/:equipmentId/qr', 'member', equipmentLabel],
];

async function stockLabel(call: MemberCall, table: 'materials' | 'products') {
  const [item] = await call.db.query<{ barcode: string | null; name: string }>(
    `select barcode, name from ${table} where id = $1 and business_id = $2`,
    [call.id('itemId'), call.member.businessId],
  );
  if (!item?.barcode) throw new Refusal(404, message('errors.mobileApi.noCodeOnItem'));
  return { svg: drawQrCode(item.barcode), barcode: item.barcode, name: item.name };
}

async function equipmentLabel(call: MemberCall) {
  const [unit] = await call.db.query<{ id: string; name: string }>(
    `select id, name from customer_equipment where id = $1 and business_id = $2`,
    [call.id('equipmentId'), call.member.businessId],
  );
  if (!unit) throw new Refusal(404, message('errors.jobs.assetGone'));
  const target = `${new URL(call.request.url).origin}/asset/${unit.id}`;
  return { svg: drawQrCode(target), name: unit.name, target };
}
