/*
 * Exercises the straight-line shortlist around a target, the ranking by driving time, the key of a
 * travel cell and the age limit of a kept driving time. Shortlist candidates lie on one meridian,
 * so their distances are known beforehand.
 */
import { expect, test } from 'vitest';
import {
  isTravelCacheFresh,
  rankByDriveTime,
  shortlistByStraightLine,
  travelCell,
} from './nearest-technicians';

/**
 * The girth of a sphere 12,742 km across, cut into 360 degrees: about 111,195 m each.
 */
const METERS_PER_DEGREE = (12_742_000 * Math.PI) / 360;
const north = (name: string, meters: number) => ({ name, lat: meters / METERS_PER_DEGREE, lng: 0 });

test('the shortlist holds who is within 60 km, nearest first', () => {
  // Rounding comes before the limit: 60,000.2 becomes 60,000 and stays, 60,000.6 becomes 60,001
  // and drops out. The twins tie, and the stable sort keeps their input order.
  const candidates = [
    north('far', 60_000.6),
    north('edge', 60_000.2),
    north('near', 900),
    north('twin', 900),
  ];
  const names = (limit?: number) =>
    shortlistByStraightLine(candidates, { lat: 0, lng: 0 }, limit).map(({ name }) => name);
  expect(names()).toEqual(['near', 'twin', 'edge']);
  expect(names(1)).toEqual(['near']);
  expect(names(0)).toEqual([]);
});

test('a known drive comes before a short distance', () => {
  // A drive of 0 minutes is a known one and must not be taken for a missing time.
  const candidates = [
    { name: 'close by', driveMinutes: null, straightLineMeters: 100 },
    { name: 'closest', driveMinutes: null, straightLineMeters: 50 },
    { name: 'long drive', driveMinutes: 40, straightLineMeters: 9000 },
    { name: 'short drive', driveMinutes: 0, straightLineMeters: 20_000 },
  ];
  const order = ['short drive', 'long drive', 'closest', 'close by'];
  expect(rankByDriveTime(candidates).map(({ name }) => name)).toEqual(order);
});

test.each([
  [51.5075, -0.1278, '51.508,-0.128'],
  [0, 0, '0.000,0.000'],
  [-0.0004, 12, '-0.000,12.000'],
])('the cell of %d, %d', (latitude, longitude, cell) => {
  expect(travelCell(latitude, longitude)).toBe(cell);
});

// An age of exactly 30 days is already too old. A time after now has a negative age and passes.
test.each([
  ['2027-03-01T00:00:00.001Z', true],
  ['2027-03-01T00:00:00.000Z', false],
  ['2027-05-01T00:00:00.000Z', true],
  ['never', false],
])('a driving time of %s is still good: %s', (computedAt, fresh) => {
  expect(isTravelCacheFresh(computedAt, '2027-03-31T00:00:00Z')).toBe(fresh);
});
