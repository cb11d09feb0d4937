/** A business hears of its cap when this much of it is used. */
export const SMS_WARN_AT_PERCENT = 80;

/** All counts are in one unit, texts or segments. A cap of null is none. */
export interface SmsGateInput {
  platformEnabled: boolean;
  platformDailyCap: number | null;
  platformSentToday: number;
  businessEnabled: boolean;
  countryEnabled: boolean;
  /** A demo sends no real texts. */
  isDemo: boolean;
  recipientConsented: boolean;
  sentThisMinute: number;
  ratePerMinute: number;
  capThisPeriod: number | null;
  usedThisPeriod: number;
}

export type SmsRefusal =
  | 'platform_disabled'
  | 'platform_daily_cap'
  | 'business_disabled'
  | 'country_unavailable'
  | 'demo_business'
  | 'no_recipient_consent'
  | 'rate_limited'
  | 'monthly_cap';

export interface SmsGateDecision {
  allowed: boolean;
  reason: SmsRefusal | null;
}

export interface SmsCapState {
  used: number;
  cap: number | null;
  remaining: number | null;
  percentUsed: number | null;
  shouldWarn: boolean;
  exhausted: boolean;
}

/** Whether that much may be sent now; a send may fill a cap, but not pass it. */
export function canSendSms(input: SmsGateInput, count: number): SmsGateDecision {
  const reason = findRefusal(input, Math.max(Math.trunc(count), 1));
  return { allowed: reason === null, reason };
}

function findRefusal(input: SmsGateInput, count: number): SmsRefusal | null {
  const passes = (sent: number, cap: number | null) => cap !== null && sent + count > cap;
  if (!input.platformEnabled) return 'platform_disabled';
  if (passes(input.platformSentToday, input.platformDailyCap)) return 'platform_daily_cap';
  if (!input.businessEnabled) return 'business_disabled';
  if (!input.countryEnabled) return 'country_unavailable';
  if (input.isDemo) return 'demo_business';
  if (!input.recipientConsented) return 'no_recipient_consent';
  if (passes(input.sentThisMinute, input.ratePerMinute)) return 'rate_limited';
  return passes(input.usedThisPeriod, input.capThisPeriod) ? 'monthly_cap' : null;
}

export function smsCapState(used: number, cap: number | null): SmsCapState {
  if (cap === null) {
    return { used, cap, remaining: null, percentUsed: null, shouldWarn: false, exhausted: false };
  }
  const percent = cap === 0 ? 100 : (used / cap) * 100;
  return {
    used,
    cap,
    remaining: Math.max(cap - used, 0),
    percentUsed: Math.min(Math.round(percent), 100),
    shouldWarn: percent >= SMS_WARN_AT_PERCENT,
    exhausted: used >= cap,
  };
}
