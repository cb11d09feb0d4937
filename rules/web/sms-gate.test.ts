/*
 * Pins which refusal wins when several apply, and the edges of the limits. The first table
 * overrides parts of an input that would pass, then compares the whole decision; the second checks
 * the figures worked out from usage and cap.
 */
import { expect, test } from 'vitest';
import { canSendSms, type SmsGateInput, smsCapState } from './sms-gate';

/**
 * Exactly 2 more fit under each limit: 98 of 100, 8 of 10 and 48 of 50. A count of 3 therefore
 * breaks all three, and lifting them one by one uncovers the next reason.
 */
const ready: SmsGateInput = {
  platformEnabled: true,
  platformDailyCap: 100,
  platformSentToday: 98,
  businessEnabled: true,
  countryEnabled: true,
  isDemo: false,
  recipientConsented: true,
  sentThisMinute: 8,
  ratePerMinute: 10,
  capThisPeriod: 50,
  usedThisPeriod: 48,
};

// A count of 2.9 is cut to 2 and just fits.
test.each<[Partial<SmsGateInput>, number, string | null]>([
  [{}, 2.9, null],
  [{}, 3, 'platform_daily_cap'],
  [{ platformDailyCap: null }, 3, 'rate_limited'],
  [{ platformDailyCap: null, ratePerMinute: 99 }, 3, 'monthly_cap'],
  [{ platformDailyCap: null, ratePerMinute: 99, capThisPeriod: null }, 3, null],
  [{ usedThisPeriod: 50 }, 0, 'monthly_cap'],
  [{ recipientConsented: false, sentThisMinute: 99 }, 1, 'no_recipient_consent'],
  [{ isDemo: true, recipientConsented: false }, 1, 'demo_business'],
  [{ countryEnabled: false, isDemo: true }, 1, 'country_unavailable'],
  [{ businessEnabled: false, countryEnabled: false }, 1, 'business_disabled'],
  [{ platformEnabled: false, platformSentToday: 100 }, 1, 'platform_disabled'],
])('with %j, sending %d: %s', (facts, count, reason) => {
  expect(canSendSms({ ...ready, ...facts }, count)).toEqual({ allowed: reason === null, reason });
});

// A cap of 0 reads as fully used, and 120 of 100 is held at 100 percent.
test.each([
  [79, 100, 21, 79, false, false],
  [80, 100, 20, 80, true, false],
  [120, 100, 0, 100, true, true],
  [0, 0, 0, 100, true, true],
  [500, null, null, null, false, false],
])('%i used of %s', (used, cap, remaining, percentUsed, shouldWarn, exhausted) => {
  expect(smsCapState(used, cap)).toEqual({ used, cap, remaining, percentUsed, shouldWarn, exhausted });
});
