import { expect, test } from 'vitest';
import { translateNow } from '@/i18n';
import { describeError } from './describe-error';
import { keyedError } from './keyed-error';

test("a keyed error is shown in the catalogue's words", () => {
  expect(describeError(keyedError('common.saving', 'for the log'))).toBe(translateNow('common.saving'));
  const withValues = Object.assign(new Error('x'), {
    messageKey: 'errors.validation.required',
    messageValues: { field: 'Name' },
  });
  expect(describeError(withValues)).toBe('Name is required.');
});

test.each([
  [new Error('disk full'), 'disk full'],
  [new Error(''), ''],
  [{ message: ' no rows ', hint: 'ask again' }, ' no rows  (ask again)'],
  [{ message: 'no rows', hint: '  ' }, 'no rows'],
  [{ message: 'no rows', hint: 7 }, 'no rows'],
  [' offline ', ' offline '],
])('%o reads "%s"', (failure, text) => {
  expect(describeError(failure)).toBe(text);
});

test.each([
  undefined,
  null,
  '',
  '   ',
  0,
  42,
  false,
  {},
  { message: ' ', hint: 'ask again' },
  { message: 3 },
])('%o has no words of its own', (failure) => {
  expect(describeError(failure)).toBe(translateNow('mobile.errors.somethingWentWrong'));
});
