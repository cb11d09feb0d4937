import { firstUnits } from './text';

export const JOB_TITLE_LIMIT = 200;
export const JOB_DESCRIPTION_LIMIT = 5000;

const EMPTY_SUBJECT_TITLE = 'Email request';
const TRIMMING_NOTE = "\n\n[Trimmed — the full email is on this customer's Email tab]";

/** Lines from which on an e-mail repeats earlier ones: signatures, attributions, quoted headers. */
const CUT_LINES = [
  /^--\s?$/,
  /^\s*On .+ wrote:\s*$/i,
  /^\s*On .+,\s*$/i,
  /^\s*-{2,}\s*Original Message\s*-{2,}\s*$/i,
  /^\s*_{5,}\s*$/,
  /^\s*From:./i,
  /^\s*Sent from my \w/i,
];

const REPLY_PREFIX = /^\s*(?:re|aw|antw|sv|vs|fwd?|doorst|tr)\s*(?:\[\d+\]\s*)?:\s*/i;

/** The new part of a reply; the whole text when nothing new stands above the quoted part. */
export function trimQuotedReply(text: string): { body: string; trimmed: boolean } {
  const lines = text.replaceAll('\r\n', '\n').split('\n');
  const isQuoted = (line?: string) => line?.startsWith('>') ?? false;
  const cut = lines.findIndex(
    (line, index) =>
      CUT_LINES.some((pattern) => pattern.test(line)) || (isQuoted(line) && isQuoted(lines[index + 1])),
  );
  const body = (cut < 0 ? lines : lines.slice(0, cut)).join('\n').trim();
  return body === '' ? { body: text.trim(), trimmed: false } : { body, trimmed: cut >= 0 };
}

/** The bare lower-case address, alone or after a display name in angle brackets. */
export function normaliseEmailAddress(text: string): string {
  // Behind the last ">" nothing ends an address, and a stranger's text may begin very many there.
  const closed = text.slice(0, text.lastIndexOf('>') + 1);
  return (/<([^>]+)>/.exec(closed)?.[1] ?? text).trim().toLowerCase();
}

export interface CustomerAddress {
  email?: string | null;
  customerId?: string | null;
}

/** The customer whose address it is; null when none, or more than one entry, has it. */
export function matchCustomerByEmail(address: string, candidates: readonly CustomerAddress[]): string | null {
  const sender = normaliseEmailAddress(address);
  if (sender === '') return null;
  const [match, another] = candidates.filter(({ email }) => email && normaliseEmailAddress(email) === sender);
  return another ? null : (match?.customerId ?? null);
}

/** The subject without its reply and forward prefixes. */
export function normaliseSubject(subject: string | null | undefined): string {
  let text = (subject ?? '').trim();
  while (REPLY_PREFIX.test(text)) text = text.replace(REPLY_PREFIX, '');
  return text.trim();
}

/** A name for a new customer: the sender's display name, else one made from the address. */
export function customerNameFromEmail(displayName: string | null | undefined, address: string): string {
  const name = (displayName ?? '').trim().replace(/^"/, '').replace(/"$/, '').trim();
  if (!name.includes('@') && /[\p{L}\p{N}]/u.test(name)) return name;
  const [localPart = ''] = normaliseEmailAddress(address).split('@');
  return localPart
    .split(/[._+-]+/)
    .filter((word) => /\D/.test(word))
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ');
}

export function jobTitleFromEmail(subject: string | null | undefined): string {
  return cutTo(JOB_TITLE_LIMIT, normaliseSubject(subject), '…') || EMPTY_SUBJECT_TITLE;
}

export function jobDescriptionFromEmail(body: string): string {
  return cutTo(JOB_DESCRIPTION_LIMIT, body.trim(), TRIMMING_NOTE);
}

/** A text over the limit is cut so that, with the ending, it keeps within it. */
function cutTo(limit: number, text: string, ending: string): string {
  return text.length > limit ? firstUnits(text, limit - ending.length).trimEnd() + ending : text;
}
