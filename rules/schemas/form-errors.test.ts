/*
 * Pins which message a refused form answers with. Small inputs go through a sample schema, and the
 * same answer is expected from parseOrError and from formErrorMessage given the library's own
 * error. The later tests cover failures without issues, the real job note schema, and a FormError
 * that is turned back into its message.
 */
import { expect, test } from 'vitest';
import { z } from 'zod';
import { makeTranslate, say } from '@/i18n';
import { FormError, firstIssueMessage, formErrorMessage, parseOrError, parseOrThrow } from './form-errors';
import { jobNoteSchema } from './job';

/**
 * All fields are optional so that a case can send one alone. orderEmail and timezone have no
 * label: an email issue is answered before the label is looked up, whereas timezone ends at the
 * general answer before its own text is read.
 */
const form = z.object({
  customerId: z.guid().optional(),
  name: z.string().min(2).max(5).optional(),
  email: z.email().optional(),
  orderEmail: z.email().optional(),
  quantity: z.number().positive().optional(),
  price: z.int().max(10).optional(),
  lineItems: z
    .array(z.object({ description: z.string().min(1) }))
    .min(1, 'errors.validation.addLineItem')
    .optional(),
  timezone: z
    .string()
    .refine(() => false, 'errors.validation.chooseTimezone')
    .optional(),
});

// A missing value and a wrong one differ: an item without a description is "required", but null
// for customerId only asks to check the form. In a nested case the path is lineItems, 1,
// description, and its last text part picks the label.
test.each([
  [{ customerId: 'x' }, 'errors.validation.selectOne', { field: 'errors.field.customer' }],
  [{ customerId: null }, 'errors.validation.checkTheForm', undefined],
  [{ name: 'A' }, 'errors.validation.required', { field: 'errors.field.name' }],
  [{ name: 'Abcdef' }, 'errors.validation.tooLong', { field: 'errors.field.name' }],
  [{ email: '' }, 'errors.validation.email', undefined],
  [{ orderEmail: 'x' }, 'errors.validation.email', undefined],
  [{ quantity: 0 }, 'errors.validation.atLeast', { field: 'errors.field.quantity', min: '0' }],
  [{ price: 11 }, 'errors.validation.atMost', { field: 'errors.field.price', max: '10' }],
  [{ price: 1.5 }, 'errors.validation.checkTheForm', undefined],
  [{ lineItems: [] }, 'errors.validation.addLineItem', undefined],
  [
    { lineItems: [{ description: 'a' }, { description: '' }] },
    'errors.validation.required',
    { field: 'errors.field.description' },
  ],
  [{ lineItems: [{}] }, 'errors.validation.required', { field: 'errors.field.description' }],
  [{ timezone: 'Mars/Olympus' }, 'errors.validation.checkTheForm', undefined],
])('the form %j is answered with %s', (input, key, values) => {
  const answer = { key, ...(values && { values }) };
  expect(parseOrError(form, input)).toEqual({ ok: false, error: answer });
  expect(formErrorMessage(form.safeParse(input).error)).toEqual(answer);
});

test('any other failure asks to check the form', () => {
  // A plain error counts as a failure without issues, so its own text is not shown.
  expect(formErrorMessage(new Error('offline')).key).toBe('errors.validation.checkTheForm');
  expect(firstIssueMessage({ issues: [] }).key).toBe('errors.validation.checkTheForm');
});

test('a job note that is too long is refused in words', () => {
  // 5000 is the longest body that passes; the object schema strips the unknown key.
  expect(parseOrThrow(jobNoteSchema, { body: 'a'.repeat(5000), more: 1 })).toEqual({
    body: 'a'.repeat(5000),
  });
  const refused = parseOrError(jobNoteSchema, { body: 'a'.repeat(5001) });
  expect(refused.ok ? '' : say(makeTranslate('en'), refused.error)).toBe('Note is too long.');
  expect(() => parseOrThrow(jobNoteSchema, { body: '' })).toThrow(
    expect.objectContaining({ messageKey: 'errors.validation.required' }),
  );
});

test('a refused form that was thrown keeps its message', () => {
  const refusal = { key: 'errors.validation.required', values: { field: 'documents.note' } } as const;
  expect(formErrorMessage(new FormError(refusal))).toEqual(refusal);
});
