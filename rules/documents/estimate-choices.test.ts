import { expect, test } from 'vitest';
import {
  applySelection,
  defaultSelection,
  normaliseSelection,
  optionGroups,
  selectGroupChoice,
  toggleOptionalItem,
} from './estimate-choices';

const lines = [
  { optionGroup: '  ' },
  { optionGroup: 'Boiler' },
  { optionGroup: 'Boiler', optional: true },
  { optional: true },
  { optionGroup: ' Boiler ' },
  { optionGroup: 'boiler' },
];

test('alternatives share a name, whatever spaces surround it', () => {
  expect(optionGroups(lines)).toEqual([
    { name: 'Boiler', indices: [1, 2, 4] },
    { name: 'boiler', indices: [5] },
  ]);
  expect(defaultSelection(lines)).toEqual([1, 3, 5]);
});

test.each([
  ['another alternative', selectGroupChoice, [1, 3, 5], 4, [3, 4, 5]],
  ['an alternative that is no choice', selectGroupChoice, [1, 3, 5], 0, [1, 3, 5]],
  ['a line that is not there', selectGroupChoice, [1, 3, 5], 9, [1, 3, 5]],
  ['an extra to leave', toggleOptionalItem, [1, 3, 5], 3, [1, 5]],
  ['an extra to take', toggleOptionalItem, [1, 5], 3, [1, 3, 5]],
  ['an extra that is an alternative', toggleOptionalItem, [1, 3, 5], 1, [1, 3, 5]],
])('picking %s', (_case, pick, selection, position, result) => {
  expect(pick(lines, selection, position)).toEqual(result);
});

test('a received selection is repaired, and keeps its lines', () => {
  expect(normaliseSelection(lines, [4, 2, 0, 9])).toEqual([2, 5]);
  expect(applySelection(lines, [1, 5])).toEqual([lines[0], lines[1], lines[5]]);
});
