import { expect, test } from 'vitest';
import { addressLines, destinationOf } from './job-facts';

test('the way leads to the place itself where it is known, else to its address', () => {
  const address = { line1: '14 Mill Lane', line2: ' ', postalCode: 'WF4 2QT' };
  expect(addressLines({ label: 'Home', address })).toEqual(['Home', '14 Mill Lane', 'WF4 2QT']);
  expect(destinationOf({ label: null, address })).toBe('14 Mill Lane, WF4 2QT');
  expect(destinationOf({ label: 'Home', address: { ...address, lat: 0, lng: -0.1263 } })).toBe('0,-0.1263');
  expect(destinationOf({ label: null, address: null })).toBe('');
});
