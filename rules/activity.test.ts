/*
 * Pins down how labels are filled with values and how several lists are merged into one page with
 * a cursor.
 */
import { expect, test } from 'vitest';
import { type MessageKey, makeTranslate } from '@/i18n';
import { mergeActivity, nextActivityCursor, sayActivity } from './activity';

test('values go into a title as they are, never as the keys of texts', () => {
  const t = makeTranslate('en');
  const key = '{who} paid {amount} of {rest}' as MessageKey;
  expect(sayActivity(t, { key, values: { who: 'errors.field.customer', amount: 12.5 } })).toBe(
    'errors.field.customer paid 12.5 of {rest}',
  );
  expect(sayActivity(t, 'Paid {amount}')).toBe('Paid {amount}');
});

const entry = (at: string, id: string) => ({ at, id });

test('one page of the newest entries and where the next begins', () => {
  // Two entries share the newest time, so the higher id goes first: "b" before "a".
  const jobs = [entry('2024-05-03', 'a'), entry('2024-05-01', 'a')];
  const invoices = [entry('2024-05-03', 'b'), entry('2024-05-02', 'a')];
  const page = mergeActivity([jobs, invoices], 3);
  expect(page).toEqual([entry('2024-05-03', 'b'), entry('2024-05-03', 'a'), entry('2024-05-02', 'a')]);
  expect(nextActivityCursor(page, 3)).toBe('2024-05-02');
  // Three entries on a page of four mean the feed has ended.
  expect(nextActivityCursor(page, 4)).toBeNull();
  // Here 0 < 0 is false, so the missing last entry is what yields null.
  expect(nextActivityCursor([], 0)).toBeNull();
});
