/*
 * Checks the way from a slug back to its trade, which takes the exact spelling alone, and the
 * number and order of the template keys.
 */
import { expect, test } from 'vitest';
import { industryFromSlug, SITE_TEMPLATE_KEYS } from './site-templates';

test('a trade is found by the way it is written in an address', () => {
  const industries = ['pest-control', 'hvac', 'pestControl', 'Pest-Control', 'plumbers'].map(
    industryFromSlug,
  );
  expect(industries).toEqual(['pestControl', 'hvac', null, null, null]);
});

test('every template has a key, in the order of the trades', () => {
  // Three trades offer three families and twelve offer two: 9 + 24 = 33.
  expect(SITE_TEMPLATE_KEYS).toHaveLength(33);
  expect(SITE_TEMPLATE_KEYS.slice(0, 4)).toEqual([
    'plumbing.studio',
    'plumbing.rapid',
    'plumbing.local',
    'electrical.studio',
  ]);
});
