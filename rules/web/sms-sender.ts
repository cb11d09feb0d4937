import { type KeyedMessage, message } from '@/i18n';

/** The carriers' limit for the name under which texts arrive. */
export const MAX_SENDER_ID_LENGTH = 11;

const LETTER = /[A-Za-z]/;

/** A sender name made of the business's own; null when nothing usable is left of it. */
export function alphanumericSenderId(businessName: string): string | null {
  const plain = businessName
    .normalize('NFD')
    .replace(/\p{Mn}/gu, '')
    .replace(/[^A-Za-z0-9]+/g, ' ')
    .trim();
  const name = plain
    .slice(0, MAX_SENDER_ID_LENGTH)
    .trim()
    // What the cut has left of a last word says nothing.
    .replace(/ \w{1,2}$/, '');
  return LETTER.test(name) ? name : null;
}

/** What is wrong with a typed sender name. */
export function senderIdError(text: string): KeyedMessage | null {
  const name = normaliseSenderId(text);
  if (!name) return message('errors.senderId.enterAName');
  if (name.length > MAX_SENDER_ID_LENGTH) {
    return message('errors.senderId.tooLong', { max: MAX_SENDER_ID_LENGTH });
  }
  if (/[^A-Za-z0-9 ]/.test(name)) return message('errors.senderId.lettersOnly');
  if (!LETTER.test(name)) return message('errors.senderId.needsALetter');
  return name.includes('  ') ? message('errors.senderId.oneSpace') : null;
}

export function normaliseSenderId(text: string): string {
  return text.trim();
}
