import { isRecord } from '../is-record';

/**
 * What is left of a draft once a part of it was sent. Who writes on meanwhile keeps the words after those that
 * were sent, further list entries and every field that they have changed.
 */
export function withoutSent(now: unknown, sent: unknown, empty: unknown): unknown {
  if (JSON.stringify(now) === JSON.stringify(sent)) return empty;
  if (typeof now === 'string' && typeof sent === 'string') {
    const isGoneOn = sent !== '' && now.startsWith(sent) && /^\s/.test(now.slice(sent.length));
    return isGoneOn ? now.slice(sent.length).trimStart() : now;
  }
  if (Array.isArray(now) && Array.isArray(sent)) {
    const gone = new Set(sent.map((entry) => JSON.stringify(entry)));
    return now.filter((entry) => !gone.has(JSON.stringify(entry)));
  }
  if (isRecord(now) && isRecord(sent)) {
    const start = isRecord(empty) ? empty : {};
    const left = Object.entries(now).map(([field, value]) => [
      field,
      withoutSent(value, sent[field], start[field]),
    ]);
    return Object.fromEntries(left);
  }
  return now;
}
