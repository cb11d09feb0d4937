import { expect, it } from 'vitest';
import { makeTranslate, setTranslationLanguage } from '@/i18n';
import { ageOf, outboxNotice } from './outbox-summary';

const t = makeTranslate('en');
setTranslationLanguage('en');

it.each([
  ['nothing to tell', 0, 0, true, null],
  ['one waits', 1, 0, false, '1 change waiting for a signal'],
  ['two wait', 2, 0, false, '2 changes waiting for a signal'],
  ['one waits for its member', 1, 0, true, 'Sign in again to send 1 change'],
  ['two wait for their member', 2, 0, true, 'Sign in again to send 2 changes'],
  ['a stopped one comes first', 3, 1, true, '1 change did not send'],
  ['two have stopped', 0, 2, false, '2 changes did not send'],
])('%s', (_case, waiting, stopped, needsSignIn, text) => {
  const notice = outboxNotice({ waiting, stopped, needsSignIn }, t);
  expect(notice?.text ?? null).toBe(text);
  expect(notice?.isAlarm ?? false).toBe(stopped > 0);
});

it.each([
  [-300, 'just now'],
  [29, 'just now'],
  [30, '1 min ago'],
  [59 * 60 + 29, '59 min ago'],
  [59 * 60 + 30, '1 hr ago'],
  [23 * 3600 + 59 * 60, '23 hr ago'],
  [24 * 3600, 'Mar 3'],
])('%i seconds after it was queued', (seconds, age) => {
  const queuedAt = '2026-03-03T12:00:00.000Z';
  expect(ageOf(queuedAt, t, Date.parse(queuedAt) + seconds * 1000)).toBe(age);
});

it('has no age without a date', () => {
  expect(ageOf('yesterday', t)).toBe('');
});
