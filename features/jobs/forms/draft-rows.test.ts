import { expect, test } from 'vitest';
import { type DraftRow, newRow, toChecklistItems, toDefinitions } from './draft-rows';

const row = (change: Partial<DraftRow>): DraftRow => ({
  ...newRow(1),
  id: 'f1-a',
  label: 'Water',
  ...change,
});

test.each([
  [{ label: '  ', optionsText: 'Pass' }, null],
  [{ type: 'select', optionsText: ' , ,' }, null],
  [
    { type: 'select', optionsText: 'Pass, ,Fail ' },
    { type: 'select', options: ['Pass', 'Fail'] },
  ],
  // A text that belongs to another type of answer stays behind.
  [{ type: 'yesno', inputLabel: 'mbar', optionsText: 'Pass' }, { type: 'yesno' }],
  [
    { type: 'input', inputLabel: ' mbar ' },
    { type: 'input', inputLabel: 'mbar' },
  ],
  [{ required: true }, { type: 'checkbox', required: true }],
])('%o becomes %o', (change, question) => {
  const expected = question ? [{ id: 'f1-a', label: 'Water', ...question }] : [];
  expect(toDefinitions([row(change)], 'safety')).toEqual(expected);
});

test('a checklist takes only what it can ask', () => {
  const rows = [row({ type: 'select', optionsText: 'Pass', required: true }), row({ type: 'photo' })];
  expect(toChecklistItems(toDefinitions(rows, 'safety'))).toEqual([
    { id: 'f1-a', label: 'Water', type: 'select', options: ['Pass'] },
  ]);
});
