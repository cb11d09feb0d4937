import { expect, test } from 'vitest';
import { isRowId, newOperationId } from './operation-ids';

test('every new id is one of its own that the backend takes for a row', () => {
  const ids = Array.from({ length: 1000 }, newOperationId);
  expect(new Set(ids).size).toBe(1000);
  expect(ids.filter((id) => !isRowId(id))).toEqual([]);
});

test.each(['', '0f8fad5bd9cb469fa16570867728950e', '0f8fad5b-d9cb-469f-a165-70867728950g', 'x'.repeat(36)])(
  '"%s" is no row id',
  (text) => {
    expect(isRowId(text)).toBe(false);
  },
);
