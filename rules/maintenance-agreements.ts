import { addMonthsToIsoDate } from './day-keys';
import { daysBetween } from './days-between';
import type { LineItem } from './documents/tax-and-totals';
import { roundHalfUp } from './money';

/** How long before its day a renewal is announced, and a visit is booked. */
export const RENEWAL_NOTICE_DAYS = 30;
export const VISIT_BOOKING_HORIZON_DAYS = 45;

export interface MaintenanceAgreement {
  /** Only an "active" agreement schedules anything. */
  status: string;
  nextVisitOn?: string | null;
  visitIntervalMonths: number;
  nextInvoiceOn?: string | null;
  billingInterval: string;
  renewsOn?: string | null;
  autoRenew: boolean;
  termMonths: number;
}

export interface AgreementSchedule {
  nextVisitOn: string;
  nextInvoiceOn: string;
  renewsOn: string;
}

export interface DueAction {
  type: 'visit_scheduled' | 'invoice_raised' | 'renewed' | 'lapsed' | 'renewal_notice';
  dueOn: string;
  /** The date that replaces the one that fell due. */
  advanceTo?: string;
}

export function billingIntervalMonths(interval: string): number {
  if (interval === 'monthly') return 1;
  return interval === 'quarterly' ? 3 : 12;
}

/** The first dates of a new agreement; its first period is billed on the day it starts. */
export function initialSchedule(agreement: {
  startedOn: string;
  visitIntervalMonths: number;
  termMonths: number;
}): AgreementSchedule {
  const { startedOn, visitIntervalMonths, termMonths } = agreement;
  return {
    nextVisitOn: addMonthsToIsoDate(startedOn, visitIntervalMonths),
    nextInvoiceOn: startedOn,
    renewsOn: addMonthsToIsoDate(startedOn, termMonths),
  };
}

/** What falls due today, at most one action of each kind. */
export function dueActions(agreement: MaintenanceAgreement, today: string): DueAction[] {
  if (agreement.status !== 'active') return [];
  const { nextVisitOn, nextInvoiceOn, renewsOn } = agreement;
  const actions: DueAction[] = [];

  // A plan that is not renewed ends on its renewal day: its last visit may fall on that day, but the period
  // that begins then is never billed.
  const daysToEnd = (day: string) =>
    agreement.autoRenew || !renewsOn ? Number.NaN : daysBetween(day, renewsOn);

  if (
    nextVisitOn &&
    daysBetween(today, nextVisitOn) <= VISIT_BOOKING_HORIZON_DAYS &&
    !(daysToEnd(nextVisitOn) < 0)
  ) {
    const advanceTo = addMonthsToIsoDate(nextVisitOn, agreement.visitIntervalMonths);
    actions.push({ type: 'visit_scheduled', dueOn: nextVisitOn, advanceTo });
  }
  if (nextInvoiceOn && daysBetween(today, nextInvoiceOn) <= 0 && !(daysToEnd(nextInvoiceOn) <= 0)) {
    const advanceTo = addMonthsToIsoDate(nextInvoiceOn, billingIntervalMonths(agreement.billingInterval));
    actions.push({ type: 'invoice_raised', dueOn: nextInvoiceOn, advanceTo });
  }
  return actions.concat(dueRenewal(agreement, today) ?? []);
}

function dueRenewal({ renewsOn, autoRenew, termMonths }: MaintenanceAgreement, today: string) {
  const days = renewsOn ? daysBetween(today, renewsOn) : Number.NaN;
  if (!renewsOn || !(days <= RENEWAL_NOTICE_DAYS)) return null;
  if (days > 0) return { type: 'renewal_notice', dueOn: renewsOn } as const;
  return autoRenew
    ? ({ type: 'renewed', dueOn: renewsOn, advanceTo: addMonthsToIsoDate(renewsOn, termMonths) } as const)
    : ({ type: 'lapsed', dueOn: renewsOn } as const);
}

/** The invoice line of one billing period. */
export function planInvoiceLine(plan: {
  planName: string;
  periodFrom: string;
  billingInterval: string;
  priceCents: number;
}): LineItem {
  const periodTo = addMonthsToIsoDate(plan.periodFrom, billingIntervalMonths(plan.billingInterval));
  return {
    description: `${plan.planName}: ${plan.periodFrom} to ${periodTo}`,
    quantity: 1,
    unitPrice: plan.priceCents / 100,
    taxable: true,
  };
}

export function discountedPlanPriceCents(priceCents: number, discountPercent: number): number {
  const percent = Math.min(Math.max(discountPercent, 0), 100);
  return Math.max(roundHalfUp((priceCents * (100 - percent)) / 100), 0);
}

/** Names a visit interval: the last part of the keys of its texts. */
export function visitIntervalKey(months: number) {
  switch (months) {
    case 1:
      return 'monthly';
    case 3:
      return 'quarterly';
    case 6:
      return 'twiceYearly';
    case 12:
      return 'yearly';
    default:
      return 'everyMonths';
  }
}
