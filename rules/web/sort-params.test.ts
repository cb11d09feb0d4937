/*
 * Checks how the sort order is read from an address, stepped by a heading and written back.
 */
import { expect, test } from 'vitest';
import { applySortParams, nextSort, resolveSort, type SortState } from './sort-params';

// Only an exact "desc" sorts down. An unlisted column takes the whole fallback, so its own
// direction is dropped as well.
test.each([
  [{ sort: 'name', dir: 'desc' }, 'name desc'],
  [{ sort: 'name', dir: 'DESC' }, 'name asc'],
  [{ sort: 'name' }, 'name asc'],
  [{ sort: 'secret', dir: 'desc' }, 'total asc'],
  [{ sort: '', dir: 'desc' }, 'total asc'],
])('%j sorts by %s', (params, expected) => {
  const sort = resolveSort(params, ['name', 'total'], { column: 'total', direction: 'asc' });
  expect(`${sort?.column} ${sort?.direction}`).toBe(expected);
});

// The page is set again before each step to show that each one removes it, while the search stays.
// Each address is turned into text at once because the parameters are changed in place.
test('a heading sorts up, down and no more, each time from the first page', () => {
  const params = new URLSearchParams('q=leak&page=3&sort=total&dir=desc');
  let sort: SortState | null = { column: 'total', direction: 'desc' };
  const addresses = Array.from({ length: 3 }, () => {
    sort = nextSort('name', sort);
    params.set('page', '2');
    return String(applySortParams(params, sort));
  });
  expect(addresses).toEqual(['q=leak&sort=name&dir=asc', 'q=leak&sort=name&dir=desc', 'q=leak']);
});
