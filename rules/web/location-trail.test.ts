/*
 * Cuts made-up trails into job stretches, sums them up and words a few distances. Reports lie a
 * minute and a fixed step apart, so the expected times and lengths can be worked out by hand.
 */
import { expect, test } from 'vitest';
import { formatDistance, groupTrailByJob, jobMarkerPoints, summariseTrail } from './location-trail';

/** A report a minute, each 0.001 degrees of latitude (111.19 m) further north. */
const trail = (...jobs: (string | null)[]) =>
  jobs.map((jobId, minute) => ({
    jobId,
    jobTitle: jobId && `Job ${jobId}`,
    createdAt: `2027-03-01T08:0${minute}:00Z`,
    latitude: 51 + minute / 1000,
    longitude: 0,
  }));

test('a trail falls into one stretch per visit', () => {
  const points = trail('A', 'A', 'B', 'A', null);
  expect(
    groupTrailByJob(points).map(({ jobId, points, toIso }) => [jobId, points, toIso.slice(14, 16)]),
  ).toEqual([
    ['A', 2, '01'],
    ['B', 1, '02'],
    ['A', 1, '03'],
    [null, 1, '04'],
  ]);
  expect(jobMarkerPoints(points)).toEqual([points[0], points[2], points[3], points[4]]);
  // Four gaps of 111.19 m add up to 444.78, which is rounded once, at the end, to 445. Rounding
  // each gap first would give 444.
  expect(summariseTrail(points)).toEqual({
    firstAt: '2027-03-01T08:00:00Z',
    lastAt: '2027-03-01T08:04:00Z',
    straightLineMeters: 445,
    jobsVisited: 3,
  });
});

test('a trail without points', () => {
  expect(groupTrailByJob([])).toEqual([]);
  expect(summariseTrail([])).toEqual({ firstAt: null, lastAt: null, straightLineMeters: 0, jobsVisited: 0 });
});

// The unit is chosen before rounding, so 999.5 still reads in metres. 1.15 is stored slightly
// below its decimal value and goes down, while 1.25 is exact and goes up.
test.each([
  [999.4, '999 m'],
  [999.5, '1000 m'],
  [1000, '1.0 km'],
  [1150, '1.1 km'],
  [1250, '1.3 km'],
  [12_345, '12.3 km'],
])('%d metres read %s', (meters, text) => {
  expect(formatDistance(meters)).toBe(text);
});
