import { daysBetween } from './days-between';
import { toCents } from './money';
import type { BadgeVariant } from './statuses';

/** Cover that ends within these days needs attention. */
export const INSURANCE_WARNING_DAYS = 30;

export type InsuranceStatus = 'unknown' | 'expired' | 'expiring' | 'valid';

export interface InsuranceCheck {
  status: InsuranceStatus;
  /** Negative once the cover has run out; null when nothing is known. */
  daysRemaining: number | null;
}

/** Judges a subcontractor's cover; the last day of cover still counts as covered. */
export function checkInsurance(expiresOn: string | null | undefined, today: string): InsuranceCheck {
  const daysRemaining = daysBetween(today.slice(0, 10), (expiresOn ?? '').slice(0, 10));
  if (Number.isNaN(daysRemaining)) return { status: 'unknown', daysRemaining: null };
  if (daysRemaining < 0) return { status: 'expired', daysRemaining };
  return { status: daysRemaining <= INSURANCE_WARNING_DAYS ? 'expiring' : 'valid', daysRemaining };
}

export function insuranceNeedsAttention(status: InsuranceStatus): boolean {
  return status !== 'valid';
}

export function insuranceBadgeVariant(status: InsuranceStatus): BadgeVariant {
  if (status === 'expired') return 'destructive';
  return status === 'valid' ? 'success' : 'warning';
}

/** The sum of a job's agreed prices; one that cannot be read counts as 0. */
export function subcontractCostCents(
  subcontracts: readonly { agreedCost?: number | string | null }[],
): number {
  return subcontracts.reduce((total, { agreedCost }) => total + (toCents(Number(agreedCost ?? 0)) || 0), 0);
}
