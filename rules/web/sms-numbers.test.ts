/*
 * Checks how silent months are counted, how replies are read and when two written numbers match.
 */
import { expect, test } from 'vitest';
import { samePhone, smsConsentSignal, smsDormancy } from './sms-numbers';

// 31 January is 2 months before 1 March though fewer than 29 days lie between; 1 February is only
// 1.
test.each([
  ['2027-01-31T10:00:00Z', 2, true],
  ['2027-02-01T10:00:00Z', 1, false],
  ['2026-12-31T23:59:59Z', 3, true],
  [null, Number.POSITIVE_INFINITY, true],
])(
  'a number that last sent at %s is silent for %d months on 1 March',
  (lastSentAt, monthsSilent, dormant) => {
    expect(smsDormancy(lastSentAt, '2027-03-01T00:00:00Z')).toEqual({ dormant, monthsSilent });
  },
);

test.each([
  [' Stop! ', 'opt_out'],
  ['STOP !', 'opt_out'],
  ['Yes', 'opt_in'],
  ['stop please', null],
  ['no', null],
])('the reply %j', (reply, signal) => {
  expect(smsConsentSignal(reply)).toBe(signal);
});

// Both spellings end in the nine digits 700900123; six digits are too few, even when equal.
test.each([
  ['+44 7700 900123', '07700 900123', true],
  ['07700 900123', '07700 900124', false],
  ['123456', '123456', false],
  ['', null, false],
])('%j and %j are the same phone: %s', (a, b, same) => {
  expect(samePhone(a, b)).toBe(same);
});
