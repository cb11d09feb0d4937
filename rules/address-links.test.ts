/*
 * Checks that blank address parts and stops vanish, and that names survive the encoding of a link.
 */
import { expect, test } from 'vitest';
import { formatAddressOneLine, googleMapsDirectionsUrl, wazeNavigateUrl } from './address-links';

test('an address leaves out what it lacks', () => {
  expect(formatAddressOneLine({ city: 'Cork', line2: '', country: 'IE' })).toBe('Cork, IE');
  expect(formatAddressOneLine({})).toBe('');
});

test('directions go through the stops to the last one', () => {
  // Parsing the link back decodes it, so "Mill & Co" arrives whole only if its "&" was escaped.
  const link = new URL(googleMapsDirectionsUrl(['1 High St', undefined, 'Mill & Co', '', 'Depot']));
  expect(Object.fromEntries(link.searchParams)).toEqual({
    api: '1',
    destination: 'Depot',
    waypoints: '1 High St|Mill & Co',
  });
  expect(googleMapsDirectionsUrl(['Depot'])).not.toContain('waypoints');
  // Nothing but blank stops gives no link at all.
  expect(googleMapsDirectionsUrl([undefined, ''])).toBe('');
  expect(wazeNavigateUrl(51.5, -0.12)).toMatch(/\?ll=51\.5%2C-0\.12&navigate=yes$/);
});
