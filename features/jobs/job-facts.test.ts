import { expect, test } from 'vitest';
import { translateNow } from '@/i18n';
import { addressLines, destinationOf, scheduleText } from './job-facts';

test.each([
  ['2027-07-08T09:00', '2027-07-08T17:00', ['Thursday']],
  ['2027-07-08T22:00', '2027-07-09T06:00', ['Thursday']],
  ['2027-07-08T09:00', '2027-07-10T17:00', ['Thursday', 'Saturday']],
])('work from %s to %s names the days %o', (scheduledStart, scheduledEnd, days) => {
  expect(scheduleText({ scheduledStart, scheduledEnd }, translateNow).match(/\w+day/g)).toEqual(days);
});

test('the way leads to the place itself where it is known, else to its address', () => {
  const address = { line1: '14 Mill Lane', line2: ' ', postalCode: 'WF4 2QT' };
  expect(addressLines({ label: 'Home', address })).toEqual(['Home', '14 Mill Lane', 'WF4 2QT']);
  expect(destinationOf({ label: null, address })).toBe('14 Mill Lane, WF4 2QT');
  expect(destinationOf({ label: 'Home', address: { ...address, lat: 0, lng: -0.1263 } })).toBe('0,-0.1263');
  expect(destinationOf({ label: null, address: null })).toBe('');
});
