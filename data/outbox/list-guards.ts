import type { Json } from '../database.types';
import { isRecord } from '../is-record';

/** A filter of the table interface: column, operator and value. */
export type Guard = [column: string, operator: string, value: string];

/** Filters travel in the address, which servers take only up to some 8000 characters. */
const LONGEST_FILTERS = 6000;
const LONGEST_ANSWER = 40;

/** Where a question of each type holds its answer; all others are typed texts. */
const ANSWERS: Record<string, string> = {
  checkbox: 'checked',
  yesno: 'yesNoValue',
  select: 'selectValue',
  signature: 'signatureData',
  photo: 'photoStoragePath',
  gps: 'gpsLat',
};

/** Filters that a row meets only while its list is the one that was read. */
export function guardsOf(column: string, stored: Json): Guard[] {
  if (!Array.isArray(stored)) return [];
  const whole: Guard = [column, 'eq', JSON.stringify(stored)];
  if (lengthOf(whole) <= LONGEST_FILTERS) return [whole];

  // Too long for the address, as with a signature in it: then each answer is compared, and the list's end.
  const guards: Guard[] = [[`${column}->${stored.length}`, 'is', 'null']];
  let left = LONGEST_FILTERS;
  for (const [place, question] of stored.entries()) {
    const guard = answerGuard(`${column}->${place}`, question);
    left -= lengthOf(guard);
    if (left < 0) break;
    guards.push(guard);
  }
  return guards;
}

function answerGuard(path: string, question: Json | undefined): Guard {
  const { type, ...fields } = isRecord(question) ? question : {};
  const name = ANSWERS[String(type)] ?? 'inputValue';
  const answer = fields[name];
  const place = `${path}->>${name}`;
  if (answer === undefined || answer === null) return [place, 'is', 'null'];
  const text = String(answer);
  if (text.length <= LONGEST_ANSWER) return [place, 'eq', text];
  // Its end tells one signature or long text from the next. What a pattern would read as a sign matches any.
  return [place, 'like', `*${text.slice(-LONGEST_ANSWER).replaceAll(/[%_*\\]/g, '_')}`];
}

const lengthOf = ([column, operator, value]: Guard): number =>
  encodeURIComponent(`${column}=${operator}.${value}`).length;
