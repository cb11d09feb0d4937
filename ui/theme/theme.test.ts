import { expect, test } from 'vitest';
import { contrast } from './color';
import { darkPalette, elevation, lightPalette, type Palette, paletteFor, textOnWash, tintOn } from './theme';

test('without a brand the palettes are the base ones, the light page a shade apart', () => {
  expect(paletteFor('dark')).toEqual(darkPalette);
  expect(paletteFor('light', { backgroundHex: '#0f172a' })).toEqual({
    ...lightPalette,
    background: '#f9f9f9',
  });
  expect(paletteFor(null)).toEqual(paletteFor('light'));
});

test('the brand colours the accent in both schemes and the surfaces in the dark', () => {
  const brand = { backgroundHex: '#0f172a', accentHex: '#1D4ED8' };
  const accent = { primary: '#1D4ED8', primaryForeground: '#fafafa', accentSoft: 'rgba(29, 78, 216, 0.14)' };
  expect(paletteFor('light', brand)).toMatchObject({ ...accent, background: '#f9f9f9', card: '#ffffff' });
  expect(paletteFor('dark', brand)).toMatchObject({ ...accent, background: '#080c16', card: '#0f1729' });
  expect(paletteFor('dark', { accentHex: '#fff' })).toMatchObject({
    primary: '#fff',
    primaryForeground: '#ecfdf5',
    accentSoft: darkPalette.muted,
  });
});

/** Text and what it stands on, everywhere in the kit where the brand has a say. */
function pairs(palette: Palette): [string, string, string][] {
  const surfaces: [string, string][] = [
    ['page', palette.background],
    ['card', palette.card],
  ];
  return [
    ['text on accent', palette.primaryForeground, palette.primary],
    ...surfaces.flatMap(([name, surface]): [string, string, string][] => [
      [`text on ${name}`, palette.foreground, surface],
      [`quiet text on ${name}`, palette.mutedForeground, surface],
      [`accent on ${name}`, tintOn(palette, palette.primary), surface],
      [`error on ${name}`, tintOn(palette, palette.destructive), surface],
    ]),
  ];
}

test('every text can be read with any colours that a business may choose', () => {
  const steps = ['00', '24', '49', '6e', '75', '76', '92', 'b6', 'db', 'ff'];
  const colors = steps.flatMap((r) => steps.flatMap((g) => steps.map((b) => `#${r}${g}${b}`)));
  const faint = new Set<string>();
  const check = (palette: Palette, brand: string) => {
    for (const [name, ink, surface] of pairs(palette))
      if ((contrast(ink, surface) ?? 0) < 4.5)
        faint.add(`${palette.isDark ? 'dark' : 'light'} ${brand}: ${name}`);
  };
  for (const color of colors) {
    check(paletteFor('light', { accentHex: color }), color);
    check(paletteFor('dark', { accentHex: color, backgroundHex: color }), color);
  }
  expect([...faint]).toEqual([]);
});

test('surfaces rise by a shadow in the light and an outline in the dark', () => {
  const levels = ['card', 'raised', 'overlay'] as const;
  const heights = levels.map((level) => elevation(lightPalette, level).elevation);
  expect(heights).toEqual([1, 3, 8]);
  for (const level of levels)
    expect(elevation(darkPalette, level)).toEqual({ borderWidth: 1, borderColor: darkPalette.cardBorder });
  expect(textOnWash('#123456', lightPalette)).toBe(lightPalette.foreground);
});
