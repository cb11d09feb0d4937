import { roundToCent } from './money';
import { type Instant, toMs } from './zoned-time';

export interface Promotion {
  discountPercent?: number | null;
  /** Unset, or unreadable, for a promotion without an end. */
  discountEndsAt?: string | null;
}

/** The promotion's percentage while it runs, else 0. */
export function livePromotionPercent(promotion: Promotion, at: Instant = Date.now()): number {
  const percent = promotion.discountPercent ?? 0;
  const hasEnded = Boolean(promotion.discountEndsAt) && toMs(promotion.discountEndsAt ?? '') <= toMs(at);
  return percent > 0 && percent < 100 && !hasEnded ? percent : 0;
}

export function isPromotionLive(promotion: Promotion, at?: Instant): boolean {
  return livePromotionPercent(promotion, at) > 0;
}

export function promotionalPrice(price: number, promotion: Promotion, at?: Instant): number {
  const percent = livePromotionPercent(promotion, at);
  return percent > 0 ? roundToCent(price * (1 - percent / 100)) : price;
}
