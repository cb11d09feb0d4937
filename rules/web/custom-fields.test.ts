/*
 * Checks what buildCustomFields stores for an edited list and which edits it refuses because jobs
 * already hold answers. Both tests start from the same two stored fields, gate and dog.
 */
import { expect, test } from 'vitest';
import { buildCustomFields, type CustomField, type CustomFieldInput } from './custom-fields';

const stored = (key: string, label: string): CustomField => ({
  key,
  label,
  type: 'text',
  required: false,
  appliesTo: 'job',
});
const current = [stored('gate', 'Gate code'), stored('dog', 'Dog')];
/**
 * The names after the list are the keys that have answers on jobs.
 */
const build = (edited: CustomFieldInput[], ...answered: string[]) =>
  buildCustomFields(edited, new Set(answered), current);

test('an edited list as it is stored', () => {
  // "Gate" would get the key gate, which the first field holds, so it becomes gate_2. The blank
  // label is dropped, "!!" yields no usable characters and falls back to field, and the boolean
  // loses its options.
  const edited: CustomFieldInput[] = [
    { key: 'gate', label: ' Gate number ', type: 'number', required: true },
    { label: 'Gate', type: 'boolean', options: ['Yes'] },
    { label: '  ', type: 'text' },
    { label: 'Gaté?', type: 'multiselect', options: [' Left ', '', 'Right'] },
    { label: '!!', type: 'date' },
  ];
  // Dog is missing from the edit, which passes because no job has answered it.
  expect(build(edited, 'nothing').fields).toEqual([
    { key: 'gate', label: 'Gate number', type: 'number', required: true, appliesTo: 'job' },
    { key: 'gate_2', label: 'Gate', type: 'boolean', required: false, appliesTo: 'job' },
    {
      key: 'gat',
      label: 'Gaté?',
      type: 'multiselect',
      required: false,
      options: ['Left', 'Right'],
      appliesTo: 'job',
    },
    { key: 'field', label: '!!', type: 'date', required: false, appliesTo: 'job' },
  ]);
});

const [gate, dog] = current;

test.each<[string, (CustomFieldInput | undefined)[], string[], string | undefined, object?]>([
  ['removing an answered field', [dog], ['gate'], 'clearOnJobsOne', { fields: 'Gate code' }],
  ['removing both', [], ['gate', 'dog'], 'clearOnJobsMany', { fields: 'Gate code, Dog' }],
  ['removing an unanswered field', [dog], ['dog'], undefined],
  [
    'retyping an answered field',
    [{ key: 'gate', label: 'Gate', type: 'number' }, dog],
    ['gate'],
    'typeCannotChange',
    { label: 'Gate code' },
  ],
  [
    'a choice of nothing',
    [gate, dog, { label: ' Colour ', type: 'select', options: [' '] }],
    ['gate'],
    'needsAChoice',
    { label: 'Colour' },
  ],
])('%s', (_case, edited, answered, key, values) => {
  // Removes the undefined entries that the table's type allows for gate and dog.
  const { fields, error } = build(
    edited.flatMap((field) => field ?? []),
    ...answered,
  );
  expect(error).toEqual(key ? { key: `errors.customFields.${key}`, values } : null);
  // A refused edit returns no fields at all, not the acceptable part.
  if (key) expect(fields).toEqual([]);
});
