/*
 * Pins the conversions between instants and a zone's wall time with real zones and dates, mostly
 * around clock changes, where the offset before and after differs. The expected values are exact
 * UTC texts, so the tests also fix which instant is chosen when a wall time occurs twice or not at
 * all.
 */
import { expect, test } from 'vitest';
import {
  fromDateTimeLocalValue,
  isSameInstant,
  startOfZonedDay,
  toDateTimeLocalValue,
  zonedDateOf,
  zonedDayInfo,
  zonedDayWindow,
  zonedMonthWindow,
} from './zoned-time';

test.each([
  ['spring, 23 hours', '2024-03-31', '2024-03-30T23:00:00.000Z', '2024-03-31T22:00:00.000Z'],
  ['autumn, 25 hours', '2024-10-27', '2024-10-26T22:00:00.000Z', '2024-10-27T23:00:00.000Z'],
])("a day on which Berlin's clocks change: %s", (_case, day, startIso, endIsoExclusive) => {
  expect(zonedDayWindow(day, 'Europe/Berlin')).toEqual({ startIso, endIsoExclusive });
});

// Berlin's skipped 02:30 is first measured at 02:30Z, offset +2, which gives the guess 00:30Z;
// there the offset is +1, so the result is 01:30Z, shown as 03:30. In New York the same steps land
// before the jump, at 01:30. For a repeated time Berlin gets the second occurrence and New York
// the first.
test.each([
  ['skipped', 'Europe/Berlin', '2024-03-31T02:30', '2024-03-31T01:30:00.000Z'],
  ['repeated', 'Europe/Berlin', '2024-10-27T02:30', '2024-10-27T01:30:00.000Z'],
  ['skipped', 'America/New_York', '2024-03-10T02:30', '2024-03-10T06:30:00.000Z'],
  ['repeated', 'America/New_York', '2024-11-03T01:30', '2024-11-03T05:30:00.000Z'],
  ['the hour after a jump', 'Europe/Berlin', '2024-03-31T03:00', '2024-03-31T01:00:00.000Z'],
  ['blanks, seconds and offset', 'Asia/Kolkata', ' 2024-06-01T10:15:45+02:00 ', '2024-06-01T04:45:00.000Z'],
  ['no time', 'UTC', '2024-06-01', null],
  ['one-digit hour', 'UTC', '2024-06-01T9:00', null],
  ['month 13', 'UTC', '2024-13-01T09:00', null],
  ['empty', 'UTC', '', null],
])('wall time to instant: %s in %s', (_case, zone, wallTime, instant) => {
  expect(fromDateTimeLocalValue(wallTime, zone)).toBe(instant);
});

// The guess is 04:00Z, where the offset is already -3, so the result is 03:00Z: 23:00 on the day
// before.
test('a day starts an hour early where the clocks skip midnight', () => {
  const start = startOfZonedDay('2024-09-08', 'America/Santiago');
  expect(start).toBe('2024-09-08T03:00:00.000Z');
  expect(zonedDateOf(start, 'America/Santiago')).toBe('2024-09-07');
});

// Seconds are cut off, not rounded: 10:15:59.999 stays 10:15.
test('an instant shows as wall time without its seconds', () => {
  expect(toDateTimeLocalValue('2024-06-01T04:45:59.999Z', 'Asia/Kolkata')).toBe('2024-06-01T10:15');
  expect(toDateTimeLocalValue('soon', 'Asia/Kolkata')).toBe('');
  expect(toDateTimeLocalValue(null)).toBe('');
});

test("a day reading follows the zone's calendar, midnight included", () => {
  const midnight = { isoDate: '2024-06-02', weekday: 0, minutesOfDay: 0 };
  expect(zonedDayInfo('2024-06-01T22:00:00Z', 'Europe/Berlin')).toEqual(midnight);
  expect(zonedDateOf('soon', 'Europe/Berlin')).toBe('');
  expect(() => zonedDayInfo('2024-06-01T22:00:00Z', 'Mars/Olympus')).toThrow(RangeError);
});

// 02:00Z on 1 March is still 21:00 on 29 February in New York, so the window is February.
test("the month is the zone's own", () => {
  expect(zonedMonthWindow('America/New_York', '2024-03-01T02:00:00Z')).toEqual({
    startIso: '2024-02-01T05:00:00.000Z',
    endIsoExclusive: '2024-03-01T05:00:00.000Z',
  });
});

// Undefined and null both mean no moment and match; an empty text is a value of its own. Two
// unreadable texts both become NaN, which equals nothing.
test.each([
  [undefined, null, true],
  [undefined, '', false],
  ['2024-06-01T10:00:00Z', '2024-06-01T12:00:00+02:00', true],
  ['soon', 'later', false],
])('%j and %j are the same instant: %s', (a, b, same) => {
  expect(isSameInstant(a, b)).toBe(same);
});
