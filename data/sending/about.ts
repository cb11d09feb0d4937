import { estimateTotals, type LineItem, readAmount, toCents } from '@/rules';
import { isRecord } from '../is-record';
import { editedIn } from './kept-edits';

/** What tells something that was sent, or typed, from others of its kind. */
export interface About {
  /** The first words in it, and whom it is for. */
  words: string[];
  cents?: number;
}

/** The fields that a member would know it by, the best first. */
const WORDS = [
  'description',
  'caption',
  'name',
  'fullName',
  'groupName',
  'title',
  'subject',
  'body',
  'text',
  'message',
  'line1',
  'reason',
  'reference',
  'phone',
  'email',
  'notes',
];
const SUMS = ['amount', 'agreedCost', 'price', 'cost'];

/** Whose a record is, or what it is called. */
export function nameOf(record: unknown): string | undefined {
  const { customer, fullName, name, title } = isRecord(record) ? record : {};
  return firstLine((isRecord(customer) && customer.fullName) || fullName || name || title);
}

/** Read from each of these in turn, as a service takes it or as a form keeps it. */
export function aboutOf(...kept: unknown[]): About {
  const all = kept.map(fieldsOf);
  const firstIn = <Value>(names: string[], read: (value: unknown) => Value | undefined) =>
    all.flatMap((fields) => names.map((name) => read(fields[name]))).find((value) => value !== undefined);
  const { fullName } = firstIn(['customer'], (value) => (isRecord(value) ? value : undefined)) ?? {};
  const item = firstIn(['lineItems', 'lines'], (lines) => (Array.isArray(lines) ? lines[0] : undefined));
  const words = [firstIn(WORDS, firstLine) ?? firstLine(fieldsOf(item).description), firstLine(fullName)];
  const known = words.filter((text) => text !== undefined);
  return { words: [...new Set(known)], cents: firstIn(SUMS, centsOf) ?? all.map(totalOf).find(Boolean) };
}

/** Something that was chosen: its id tells nobody anything. */
const ID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

function fieldsOf(kept: unknown): Record<string, unknown> {
  if (typeof kept === 'string') return ID.test(kept) ? {} : { body: kept };
  return isRecord(kept) ? kept : editedIn(kept);
}

const firstLine = (text: unknown): string | undefined =>
  typeof text === 'string' ? text.trim().split('\n')[0] || undefined : undefined;

function centsOf(amount: unknown): number | undefined {
  const read = typeof amount === 'string' ? readAmount(amount) : amount;
  return typeof read === 'number' ? toCents(read) : undefined;
}

/** Of a document's priced lines, as they are sent. */
function totalOf({ lineItems, discount }: Record<string, unknown>): number | undefined {
  const lines = Array.isArray(lineItems) ? (lineItems as LineItem[]) : [];
  const isPriced = lines.length > 0 && lines.every(({ unitPrice }) => typeof unitPrice === 'number');
  return isPriced ? estimateTotals(lines, Number(discount) || 0).totalCents : undefined;
}
