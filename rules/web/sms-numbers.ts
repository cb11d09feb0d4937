import { type Instant, toMs } from '../zoned-time';

/** A business's own number is given up when it has sent nothing for so long. */
export const SMS_DORMANT_MONTHS = 2;

const OPT_OUT_WORDS = new Set(['stop', 'stopall', 'unsubscribe', 'cancel', 'end', 'quit', 'stopp']);
const OPT_IN_WORDS = new Set(['start', 'unstop', 'yes']);

const MATCHED_DIGITS = 9;
const FEWEST_DIGITS = 7;

/** Counts the months begun since the last text, not spans of days. */
export function smsDormancy(
  lastSentAt: Instant | null,
  now: Instant,
): { dormant: boolean; monthsSilent: number } {
  const monthsSilent =
    lastSentAt === null ? Number.POSITIVE_INFINITY : monthNumber(now) - monthNumber(lastSentAt);
  return { dormant: monthsSilent >= SMS_DORMANT_MONTHS, monthsSilent };
}

function monthNumber(instant: Instant): number {
  const date = new Date(toMs(instant));
  return date.getUTCFullYear() * 12 + date.getUTCMonth();
}

/** What a customer's reply says about further texts. Some write "STOP !", with a space. */
export function smsConsentSignal(reply: string): 'opt_out' | 'opt_in' | null {
  const word = reply
    .trim()
    .toLowerCase()
    .replace(/[\s.!?,;:]+$/, '');
  if (OPT_OUT_WORDS.has(word)) return 'opt_out';
  return OPT_IN_WORDS.has(word) ? 'opt_in' : null;
}

/** The part of a number that is written alike with and without its country code. */
export function phoneMatchKey(phone: string): string {
  return phone.replace(/\D/g, '').slice(-MATCHED_DIGITS);
}

export function samePhone(a: string | null | undefined, b: string | null | undefined): boolean {
  const key = phoneMatchKey(a ?? '');
  return key.length >= FEWEST_DIGITS && key === phoneMatchKey(b ?? '');
}
