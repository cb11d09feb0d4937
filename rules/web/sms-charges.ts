import { roundHalfUp } from '../money';

/** Texts are priced in micros, whole millionths of a currency unit. */
export const MICROS_PER_UNIT = 1_000_000;

/** What one segment costs the service, and what a business pays for it. */
export interface SegmentPrice {
  costMicros: number;
  sellMicros: number;
}

export interface PaymentFee {
  percent: number;
  /** Per payment. */
  fixedMicros: number;
}

export function microsToCents(micros: number): number {
  return roundHalfUp((micros * 100) / MICROS_PER_UNIT);
}

export function unitsToMicros(amount: number): number {
  return roundHalfUp(amount * MICROS_PER_UNIT);
}

export function messageMoney(segmentCount: number, price: SegmentPrice) {
  const segments = Math.max(Math.trunc(segmentCount), 1);
  return { segments, costMicros: segments * price.costMicros, chargeMicros: segments * price.sellMicros };
}

/** A business with a number of its own pays at least the minimum; what it uses counts towards that. */
export function periodBilling(usageMicros: number, minimumMicros: number) {
  const floorMicros = Math.max(minimumMicros, 0);
  return {
    usageMicros,
    floorMicros,
    payableMicros: Math.max(usageMicros, floorMicros),
    floorApplied: floorMicros > usageMicros,
  };
}

export function marginPercent(sellMicros: number, costMicros: number): number | null {
  return sellMicros > 0 ? roundHalfUp(((sellMicros - costMicros) / sellMicros) * 100) : null;
}

/** What taking the payment costs. */
export function paymentFeeMicros(amountMicros: number, fee: PaymentFee): number {
  if (!(amountMicros > 0)) return 0;
  return roundHalfUp((amountMicros * fee.percent) / 100) + Math.max(fee.fixedMicros, 0);
}

export function netMarginPercent(sellMicros: number, costMicros: number, fee: PaymentFee): number | null {
  return marginPercent(sellMicros, costMicros + paymentFeeMicros(sellMicros, fee));
}

/** The lowest price that covers the cost after the fee's percentage; its fixed part is left out. */
export function minimumSellMicros(costMicros: number, fee: PaymentFee): number {
  const keptPercent = 100 - fee.percent;
  return keptPercent > 0 ? Math.ceil((costMicros * 100) / keptPercent) : Number.POSITIVE_INFINITY;
}
