import { expect, test } from 'vitest';
import { withoutSent } from './without-sent';

const EMPTY = { customer: null, lines: [], note: '' };
const SENT = { customer: { id: 'grace' }, lines: [{ text: 'Boiler' }, { text: 'Pipe' }], note: 'Ring' };

test.each([
  [SENT, EMPTY],
  [
    { ...SENT, note: 'Ring twice' },
    { ...EMPTY, note: 'twice' },
  ],
  [
    { ...SENT, lines: [...SENT.lines, { text: 'Valve' }] },
    { ...EMPTY, lines: [{ text: 'Valve' }] },
  ],
  [
    { ...SENT, note: 'Ringing' },
    { ...EMPTY, note: 'Ringing' },
  ],
  [
    { ...SENT, customer: { id: 'ada' } },
    { ...EMPTY, customer: { id: 'ada' } },
  ],
])('of %j stays what came after the sending', (now, left) =>
  expect(withoutSent(now, SENT, EMPTY)).toEqual(left),
);
