import { roundHalfUp, toCents } from '../money';

/** A smaller deposit is not taken at all. */
export const MIN_CHARGEABLE_CENTS = 50;

export interface BookingDeposit {
  type: 'none' | 'fixed' | 'percent';
  /** Major units, or a percentage of the booked service's price. */
  value?: number | null;
}

/** What a visitor pays to confirm a booking; without a price there is nothing to take a percentage of. */
export function bookingDepositCents(deposit: BookingDeposit, servicePriceCents?: number | null): number {
  const cents = depositBeforeMinimum(deposit.type, deposit.value ?? 0, servicePriceCents ?? 0);
  return cents < MIN_CHARGEABLE_CENTS ? 0 : cents;
}

function depositBeforeMinimum(type: BookingDeposit['type'], value: number, priceCents: number): number {
  if (type === 'none' || !(value > 0)) return 0;
  if (type === 'fixed') return toCents(value);
  return priceCents > 0 ? Math.min(roundHalfUp((priceCents * value) / 100), priceCents) : 0;
}
