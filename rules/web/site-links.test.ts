/*
 * Checks the names that pages get in the address, the links that may be stored, and where a
 * business's site lies.
 */
import { expect, test } from 'vitest';
import { businessSiteOrigin, safeSiteHref, toSitePageSlug } from './site-links';

// "ß" has no simpler form to fall back on and turns into a hyphen. In the last row the cut at 60
// leaves a hyphen at the end, which is then dropped.
test.each([
  ['Über uns', 'uber-uns'],
  [' Café & Bar! ', 'cafe-bar'],
  ['Straße', 'stra-e'],
  ['お問い合わせ', 'page'],
  ['Book', 'book-page'],
  ['API', 'api-page'],
  [`${'a'.repeat(59)} b`, 'a'.repeat(59)],
])('the page %j is found under %s', (title, slug) => {
  expect(toSitePageSlug(title)).toBe(slug);
});

// Web addresses come back as URL writes them, with the host in lower case and port 80 gone.
// "localhost:3000" is refused because "localhost" reads as a scheme.
test.each([
  [' /contact ', '/contact'],
  ['//other.example/x', null],
  ['Larkmoor.example/Prices', 'https://larkmoor.example/Prices'],
  ['HTTP://Larkmoor.example:80', 'http://larkmoor.example/'],
  ['https://', null],
  [' mailto:Ada@larkmoor.example', 'mailto:Ada@larkmoor.example'],
  ['tel:+353 21 1', 'tel:+353 21 1'],
  ['ftp://larkmoor.example', null],
  ['JavaScript:alert(1)', null],
  ['localhost:3000', null],
  ['contact', null],
  ['', null],
  ['#services', '#services'],
  ['#1st', null],
  [`#${'a'.repeat(65)}`, null],
])('the link %j is kept as %s', (link, kept) => {
  expect(safeSiteHref(link)).toBe(kept);
});

// "localhost:3000" parses as a URL without a host, which leads to the form with a path.
test.each([
  ['https://sites.example:8443/home?x=1', 'https://ada.sites.example:8443'],
  ['localhost:3000', 'localhost:3000/book/ada'],
])('with the base %s a site lies at %s', (base, origin) => {
  expect(businessSiteOrigin(base, 'ada')).toBe(origin);
});
