import { type KeyedMessage, message } from '@/i18n';
import { DAY_MS, dayToMs, roundHalfUp } from '@/rules';

export interface WarrantyState extends KeyedMessage {
  tone: 'expired' | 'soon' | 'ok';
}

/** A warranty that ends within so many days ends soon. */
const SOON = 90;

/** How a warranty stands that ends on the day; null without a day. It counts as over from noon UTC on. */
export function warrantyState(endDay: string | null): WarrantyState | null {
  const days = roundHalfUp((dayToMs(endDay ?? '') - Date.now()) / DAY_MS);
  if (Number.isNaN(days)) return null;
  if (days < 0) return { tone: 'expired', ...message('equipment.warrantyExpired') };
  if (days > SOON) return { tone: 'ok', ...message('customers.detail.equipment.underWarranty') };
  const key = days === 1 ? 'mobile.warranty.endsInOneDay' : 'mobile.warranty.endsInDays';
  return { tone: 'soon', ...message(key, { count: days }) };
}

export const WARRANTY_TONES = { expired: 'danger', soon: 'warning', ok: 'success' } as const;
