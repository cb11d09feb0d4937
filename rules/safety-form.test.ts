import { expect, test } from 'vitest';
import { missingRequiredFields, type SafetyFormField, safetyFormProgress } from './safety-form';

const field = (id: string, type: string, more: Partial<SafetyFormField> = {}): SafetyFormField => ({
  id,
  type,
  label: id,
  required: true,
  ...more,
});
const ids = (fields: SafetyFormField[]) => fields.map(({ id }) => id);

test('a field under a hidden field is hidden, whatever its answers', () => {
  const form = (gas: string) => [
    field('gas', 'yesno', { yesNoValue: gas }),
    field('leak', 'yesno', { yesNoValue: 'yes', showWhen: { fieldId: 'gas', equals: 'yes' } }),
    field('where', 'input', { showWhen: { fieldId: 'leak', equals: 'yes' } }),
  ];
  expect(ids(missingRequiredFields(form('yes')))).toEqual(['where']);
  expect(ids(missingRequiredFields(form('no')))).toEqual([]);
  expect(safetyFormProgress(form('no'))).toMatchObject({ visibleFields: [{ id: 'gas' }], answeredCount: 1 });
});

test.each([
  ['names no field of the form', { fieldId: 'gone', equals: 'x' }, true],
  ['asks for no choice', { fieldId: 'choice', equals: '' }, true],
  ['asks for nothing', { fieldId: 'choice' }, false],
  ['waits for itself', { fieldId: 'note', equals: 'x' }, true],
])('a condition that %s', (_case, showWhen, visible) => {
  const form = [field('choice', 'select', { selectValue: '' }), field('note', 'input', { showWhen })];
  expect(ids(safetyFormProgress(form).visibleFields).includes('note')).toBe(visible);
});

test('fields that wait for one another are shown, and one that hangs on them waits for its answer', () => {
  const waitFor = (fieldId: string) => ({ showWhen: { fieldId, equals: 'x' } });
  const form = [
    field('a', 'input', waitFor('b')),
    field('b', 'input', waitFor('a')),
    field('c', 'input', waitFor('b')),
  ];
  expect(ids(missingRequiredFields(form))).toEqual(['a', 'b']);
});

test.each([
  [field('f', 'checkbox', { checked: false }), false],
  [field('f', 'yesno', { yesNoValue: 'maybe' }), false],
  [field('f', 'gps', { gpsLat: 0, gpsLng: 0 }), true],
  [field('f', 'gps', { gpsLat: 51.5 }), false],
  [field('f', 'photo', { photoStoragePath: 'a.jpg' }), true],
  [field('f', 'textarea', { inputValue: ' \n' }), false],
])('%j is answered: %s', (question, answered) => {
  expect(missingRequiredFields([question])).toEqual(answered ? [] : [question]);
});
