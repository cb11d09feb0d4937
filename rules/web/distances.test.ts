/*
 * Checks the arrival radius read from stored values and the distance between two positions.
 */
import { expect, test } from 'vitest';
import { haversineDistanceMeters, resolveArrivalRadiusMeters } from './distances';

// Only finite numbers count; they are rounded and then held between 50 and 1000.
test.each([
  [undefined, 150],
  ['200', 150],
  [Number.NaN, 150],
  [10, 50],
  [149.5, 150],
  [149.4, 149],
  [5000, 1000],
])('a stored arrival radius of %j is %i m', (stored, radius) => {
  expect(resolveArrivalRadiusMeters(stored)).toBe(radius);
});

// One degree along a great circle is 12,742,000 × π / 360, about 111,195 m.
test.each([
  ['the same place', [51.5, -0.12, 51.5, -0.12], 0],
  ['one degree of latitude', [51, 0, 52, 0], 111_195],
  ['one degree of longitude is shorter up north', [60, 10, 60, 11], 55_597],
  ['the short way over the date line', [0, 179.5, 0, -179.5], 111_195],
  ['opposite ends of the earth', [0.3, 0, -0.3, 180], 20_015_087],
] as const)('distance: %s', (_case, [lat1, lng1, lat2, lng2], meters) => {
  expect(Math.round(haversineDistanceMeters(lat1, lng1, lat2, lng2))).toBe(meters);
  // Swapping the two positions must not change the distance.
  expect(Math.round(haversineDistanceMeters(lat2, lng2, lat1, lng1))).toBe(meters);
});
