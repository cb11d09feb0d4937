/*
 * Checks which zones count as valid, how their offsets are written and how the options are named.
 */
import { expect, test } from 'vitest';
import {
  isValidTimeZone,
  TIMEZONE_OPTIONS,
  TIMEZONE_VALUES,
  timezoneLabel,
  timezoneOffsetLabel,
} from './time-zones';

test('only zones that the device knows are valid', () => {
  // Depends on the zone data of the machine that runs the test.
  expect(TIMEZONE_VALUES.filter((zone) => !isValidTimeZone(zone))).toEqual([]);
  expect([undefined, '', 'Mars/Olympus'].filter(isValidTimeZone)).toEqual([]);
});

// New York appears twice because daylight saving moves its offset. The 1900 row gets the plain
// label meant for offsets that are zero or not whole minutes.
test.each([
  ['UTC', '2024-01-15', 'UTC+00:00'],
  ['Europe/London', '2024-01-15', 'UTC+00:00'],
  ['America/New_York', '2024-01-15', 'UTC-05:00'],
  ['America/New_York', '2024-07-15', 'UTC-04:00'],
  ['Australia/Adelaide', '2024-01-15', 'UTC+10:30'],
  ['Europe/Amsterdam', '1900-01-01', 'UTC+00:00'],
  ['Mars/Olympus', '2024-01-15', ''],
])('the clocks of %s on %s: %s', (zone, day, label) => {
  expect(timezoneOffsetLabel(zone, day)).toBe(label);
});

test('options name their city and region', () => {
  const option = (value: string) => TIMEZONE_OPTIONS.find((zone) => zone.value === value);
  expect(option('America/Argentina/Buenos_Aires')).toMatchObject({
    city: 'Buenos Aires',
    region: 'Americas',
  });
  expect(option('UTC')).toMatchObject({ city: 'UTC', region: 'Universal' });
  // India keeps one offset all year, so this holds whatever the date of the run.
  expect(TIMEZONE_OPTIONS.map((zone) => timezoneLabel(zone))).toContain('Mumbai / Kolkata (UTC+05:30)');
  expect(timezoneLabel({ value: 'Mars/Olympus', city: 'Olympus', region: 'Mars' })).toBe('Olympus');
});
