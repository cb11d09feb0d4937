/*
 * Checks slugs, initials and cut texts.
 */
import { expect, test } from 'vitest';
import { initials, slugify, truncate } from './text';

test('short forms of a text', () => {
  // Letters outside a to z become hyphens, and a run of them just one.
  expect(slugify('  Müller & Söhne GmbH! ')).toBe('m-ller-s-hne-gmbh');
  expect(slugify('?!')).toBe('');
  expect(initials(' anna maria  berg ')).toBe('AM');
  expect(initials(' ')).toBe('');
});

// The "…" counts towards the maximum.
test.each([
  ['boiler', 6, 'boiler'],
  ['boilers', 6, 'boile…'],
  ['boiler', 1, '…'],
])('%s cut to %i reads %s', (text, maximum, cut) => {
  expect(truncate(text, maximum)).toBe(cut);
});
