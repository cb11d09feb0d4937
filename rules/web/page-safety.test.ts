/*
 * Checks which requested paths are kept after signing in and which fall back to the root, then
 * that escaped JSON still parses to the same value.
 */
import { expect, test } from 'vitest';
import { jsonForScript, safeNextPath } from './page-safety';

// URL parsing turns a backslash into a slash and drops tabs, so a look at the raw text would miss
// these hosts.
test.each([
  ['/jobs?day=1#top', '/jobs?day=1#top'],
  ['/a/../b c', '/b%20c'],
  ['//other.example', '/'],
  ['/\\other.example', '/'],
  ['/\t/other.example', '/'],
  ['/.//other.example', '/'],
  ['/a/..//other.example', '/'],
  ['https://other.example', '/'],
  ['/jobs?next=//x', '/jobs?next=//x'],
  ['jobs', '/'],
  [undefined, '/'],
])('after signing in, %j leads to %s', (value, path) => {
  expect(safeNextPath(value)).toBe(path);
});

test('JSON in a page cannot end its script', () => {
  const value = { text: '</script><!--\u2028\u2029' };
  const json = jsonForScript(value);
  expect(json).not.toMatch(/[<\u2028\u2029]/);
  expect(JSON.parse(json)).toEqual(value);
  expect(() => jsonForScript(undefined)).toThrow(TypeError);
});
