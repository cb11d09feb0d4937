/*
 * Checks how stored design values are read, what unusable ones fall back to, and that the lists in
 * the vocabulary agree with each other.
 */
import { expect, test } from 'vitest';
import {
  isSiteFontFamily,
  resolveSiteTypeface,
  siteElementSlots,
  siteHexColour,
  siteInkOn,
} from './site-design';
import { SITE_LENGTH, SITE_TYPEFACE_FAMILIES } from './site-vocabulary';

test('a colour is six digits after its mark', () => {
  const colours = [' #1D4ED8 ', '#1d4', '1d4ed8', null].map(siteHexColour);
  expect(colours).toEqual(['#1d4ed8', null, null, null]);
});

// The ink turns at a luminance of 0.179: the orange has about 0.44 and takes dark text, the blue
// about 0.11 and takes white. A colour that can't be read gets white.
test.each([
  ['#ffffff', '#111111'],
  ['#f59e0b', '#111111'],
  ['#1d4ed8', '#ffffff'],
  ['#111111', '#ffffff'],
  ['red', '#ffffff'],
])('on %s one writes in %s', (background, ink) => {
  expect(siteInkOn(background)).toBe(ink);
});

test('older and unknown typefaces have their successors', () => {
  const typefaces = ['craft', 'serif', 'mono', 'Modern', undefined].map(resolveSiteTypeface);
  expect(typefaces).toEqual(['craft', 'classic', 'sturdy', 'modern', 'modern']);
});

test('only containers hold elements', () => {
  // "toString" is a member that every plain object inherits, so the type has to be checked before
  // the slots are looked up.
  expect(['Grid', 'Heading', 'grid', 'toString'].map(siteElementSlots)).toEqual([['items'], [], [], []]);
});

test('a length has a unit and is no longer than a page needs', () => {
  // The first four pass. The others lack a unit, hold a blank, write the unit in capitals, or have
  // too many digits before or after the point.
  const lengths = ['12px', '-0.5rem', '.75em', '100%', '12', '12 px', '12PX', '12345px', '1.2345em'];
  expect(lengths.filter((length) => SITE_LENGTH.test(length))).toEqual(lengths.slice(0, 4));
});

test('every typeface is made of families on offer', () => {
  const used = Object.values(SITE_TYPEFACE_FAMILIES).flatMap(({ heading, body }) => [heading, body]);
  expect(used.filter((name) => !isSiteFontFamily(name))).toEqual([]);
  expect(isSiteFontFamily('open sans')).toBe(false);
});
