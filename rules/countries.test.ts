/*
 * Guards the country list and the lookup by code.
 */
import { expect, test } from 'vitest';
import { COUNTRIES, countryName } from './countries';

test('the list is complete and in order', () => {
  // The set drops duplicates, so 199 means distinct codes.
  expect(new Set(COUNTRIES.map(({ code }) => code)).size).toBe(199);
  // Sorts a copy, because sort would reorder COUNTRIES itself.
  const sorted = [...COUNTRIES].sort((a, b) => a.name.localeCompare(b.name, 'en', { sensitivity: 'base' }));
  expect(COUNTRIES).toEqual(sorted);
});

test('a code reads as its country, or as itself', () => {
  expect(['gb', 'CI', 'xk', ''].map(countryName)).toEqual(['United Kingdom', "Côte d'Ivoire", 'xk', '']);
});
