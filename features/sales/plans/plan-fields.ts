import type { MessageKey } from '@/i18n';
import { amountText, isUnclearAmount, readAmount } from '@/rules';
import { hasWrongMark } from '@/ui';
import type { BillingInterval, MaintenancePlan, PlanInput } from '../maintenance-plans';

export interface PlanFields {
  name: string;
  description: string;
  price: string;
  billingInterval: BillingInterval;
  visitInterval: string;
  visitSummary: string;
  term: string;
  discount: string;
  /** Digits only. */
  discountJobLimit: string;
  isActive: boolean;
}

export function planFields(plan: MaintenancePlan | null): PlanFields {
  return {
    name: plan?.name ?? '',
    description: plan?.description ?? '',
    price: plan ? (plan.priceCents / 100).toFixed(2) : '',
    billingInterval: plan?.billingInterval ?? 'yearly',
    visitInterval: amountText(plan?.visitIntervalMonths ?? 12),
    visitSummary: plan?.visitSummary ?? '',
    term: amountText(plan?.termMonths ?? 12),
    discount: amountText(plan?.discountPercent ?? 0),
    discountJobLimit: String(plan?.discountJobLimit ?? ''),
    isActive: plan?.isActive ?? true,
  };
}

/** A typed number; 0 for an empty field. */
export const readNumber = (typed: string): number => readAmount(typed, { fine: true }) ?? 0;

/** The form as the service takes it; null while a number in it can't be read. */
export function planInput(fields: PlanFields): PlanInput | null {
  const { price, visitInterval, term, discount, ...same } = fields;
  if (hasWrongMark(price) || isUnclearAmount(price)) return null;
  if ([visitInterval, term, discount].some((typed) => isUnclearAmount(typed, { fine: true }))) return null;
  return {
    ...same,
    price: String(readAmount(price) ?? 0),
    visitIntervalMonths: readNumber(visitInterval),
    termMonths: readNumber(term),
    discountPercent: readNumber(discount),
  };
}

/** What is wrong with the plan. */
export function faultOf(plan: PlanInput): MessageKey | null {
  const { name, price, visitIntervalMonths, termMonths, discountPercent, discountJobLimit } = plan;
  if (name.trim() === '') return 'mobile.plan.needName';
  if (Number(price) < 0) return 'mobile.plan.needPrice';
  if (!isWholeUpTo(24, visitIntervalMonths)) return 'mobile.plan.badVisitInterval';
  if (!isWholeUpTo(60, termMonths)) return 'mobile.plan.badTerm';
  if (discountPercent < 0 || discountPercent > 100) return 'mobile.plan.badDiscount';
  const isLimited = discountJobLimit !== '';
  return isLimited && !isWholeUpTo(999, Number(discountJobLimit)) ? 'mobile.plan.badDiscountLimit' : null;
}

const isWholeUpTo = (most: number, number: number) =>
  Number.isInteger(number) && number >= 1 && number <= most;
