import { expect, test } from 'vitest';
import { buildColorThemeCss, deriveSurfaces, hexToRgba, hslTripletToHex, readableTextOn } from './color';

test.each([
  ['60 4.8% 97.6%', '#f9f9f9'],
  ['60 4.8% 97.5%', '#f9f9f8'],
  [' 161.8  100%\t23.9% ', '#007a55'],
  ['-20 100% 50%', '#ff0055'],
  ['340 100% 50%', '#ff0055'],
  ['1.2.3 10% 10%', null],
  ['60 4.8 97.5%', null],
  ['60, 4.8%, 97.5%', null],
])('the triplet "%s" is %s', (triplet, hex) => {
  expect(hslTripletToHex(triplet)).toBe(hex);
});

test('a wash keeps the colour and takes the opacity', () => {
  expect(hexToRgba('#007a55', 0.14)).toBe('rgba(0, 122, 85, 0.14)');
  expect(hexToRgba('#007A55', 1)).toBe('rgba(0, 122, 85, 1)');
});

test.each(['#fff', '', 'teal', '#007a5', '#007a55ff', null, undefined])(
  'malformed colour %s gives nothing',
  (hex) => {
    expect([hexToRgba(hex, 1), readableTextOn(hex), deriveSurfaces(hex, 'dark')]).toEqual([null, null, null]);
  },
);

test.each([
  ['#007a55', '#fafafa'],
  ['#f59f0a', '#09090b'],
  ['#757575', '#fafafa'],
  ['#767676', '#09090b'],
])('%s carries %s text', (fill, ink) => {
  expect(readableTextOn(fill)).toBe(ink);
});

test('a brand background turns into deep surfaces', () => {
  expect(deriveSurfaces('#0f172a', 'dark')).toEqual({ background: '#080c16', card: '#0f1729' });
  for (const grey of ['#ffffff', '#000000', '#8a8a8a'])
    expect(deriveSurfaces(grey, 'dark')).toEqual({ background: '#0f0f0f', card: '#1c1c1c' });
  expect(deriveSurfaces('#0f172a', 'light')?.card).toBeNull();
});

test('a web page gets its colours as variables', () => {
  expect(buildColorThemeCss({ accentHex: 'red', backgroundHex: null })).toBeNull();
  expect(buildColorThemeCss({ accentHex: '#007a55' })).toBe(
    ':root { --primary: 162 100% 24%; --primary-foreground: 0 0% 98%; }\n' +
      '.dark { --primary: 162 100% 24%; --primary-foreground: 0 0% 98%; }',
  );
  const css = buildColorThemeCss({ backgroundHex: '#0f172a' });
  expect(css).toContain('.dark { --background: 223 47% 6%; --card: 222 46% 11%; --sidebar: 222 46% 11%;');
  expect(css).toContain('--sidebar-accent: 222 46% 17%;');
});
