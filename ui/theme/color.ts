import type { Scheme } from './color-tokens';

type Hex = string | null | undefined;
type Channels = [red: number, green: number, blue: number];
type Hsl = [hue: number, saturation: number, lightness: number];

const NEAR_BLACK = '#09090b';
const NEAR_WHITE = '#fafafa';

/** The least contrast that text needs to be read in any light. */
const TEXT_CONTRAST = 4.5;

const hexForm = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i;
const tripletForm = /^(-?[\d.]+)\s+(-?[\d.]+)%\s+(-?[\d.]+)%$/;

function channelsOf(hex: Hex): Channels | null {
  const [, red, green, blue] = hexForm.exec(hex ?? '') ?? [];
  return red && green && blue ? [parseInt(red, 16), parseInt(green, 16), parseInt(blue, 16)] : null;
}

const toHex = (channels: number[]) =>
  `#${channels.map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`;

function hslToHex(hue: number, saturation: number, lightness: number): string {
  const l = lightness / 100;
  const chroma = (1 - Math.abs(2 * l - 1)) * (saturation / 100);
  const position = (((hue % 360) + 360) % 360) / 60;
  const x = chroma * (1 - Math.abs((position % 2) - 1));
  const sectors: Channels[] = [
    [chroma, x, 0],
    [x, chroma, 0],
    [0, chroma, x],
    [0, x, chroma],
    [x, 0, chroma],
    [chroma, 0, x],
  ];
  const base = l - chroma / 2;
  return toHex((sectors[Math.floor(position) % 6] ?? []).map((channel) => (channel + base) * 255));
}

/** "161.8 100% 23.9%" as a hex colour; null for a text of another form. */
export function hslTripletToHex(triplet: string): string | null {
  const [hue, saturation, lightness] = (tripletForm.exec(triplet.trim()) ?? []).slice(1).map(Number);
  if (hue === undefined || saturation === undefined || lightness === undefined) return null;
  return Number.isFinite(hue + saturation + lightness) ? hslToHex(hue, saturation, lightness) : null;
}

/** Whole numbers, so a colour that is read and written back can shift by a unit. */
function hexToHsl(hex: Hex): Hsl | null {
  const channels = channelsOf(hex);
  if (!channels) return null;
  const [red, green, blue] = channels.map((channel) => channel / 255) as Channels;
  const max = Math.max(red, green, blue);
  const min = Math.min(red, green, blue);
  const span = max - min;
  const lightness = (max + min) / 2;
  if (span === 0) return [0, 0, Math.round(lightness * 100)];
  const saturation = span / (lightness > 0.5 ? 2 - max - min : max + min);
  let position = (red - green) / span + 4;
  if (max === red) position = (green - blue) / span + (green < blue ? 6 : 0);
  else if (max === green) position = (blue - red) / span + 2;
  return [Math.round((position / 6) * 360), Math.round(saturation * 100), Math.round(lightness * 100)];
}

function relativeLuminance(channels: Channels): number {
  const [red, green, blue] = channels.map((channel) => {
    const value = channel / 255;
    return value <= 0.03928 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  }) as Channels;
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** From 1 (the same) to 21 (black on white); null when either colour is malformed. */
export function contrast(one: Hex, other: Hex): number | null {
  const [a, b] = [channelsOf(one), channelsOf(other)];
  if (!a || !b) return null;
  const [light, dark] = [relativeLuminance(a), relativeLuminance(b)].sort((x, y) => y - x) as [
    number,
    number,
  ];
  return (light + 0.05) / (dark + 0.05);
}

export function hexToRgba(hex: Hex, opacity: number): string | null {
  const channels = channelsOf(hex);
  return channels && `rgba(${channels.join(', ')}, ${opacity})`;
}

/** The colour that the eye sees where `over` lies on `under` at an opacity. */
export function blend(under: string, over: string, opacity: number): string {
  const [below, above] = [channelsOf(under), channelsOf(over)];
  if (!below || !above) return under;
  return toHex(below.map((channel, i) => channel + ((above[i] ?? channel) - channel) * opacity));
}

/** Near-black or near-white, whichever reads better on the colour. */
export function readableTextOn(hex: Hex): string | null {
  const [onBlack, onWhite] = [contrast(hex, NEAR_BLACK), contrast(hex, NEAR_WHITE)];
  if (onBlack === null || onWhite === null) return null;
  return onWhite <= onBlack ? NEAR_BLACK : NEAR_WHITE;
}

/**
 * The text colour for a filled area: the wanted one where it can be read. Mid-tones leave even near-black
 * and near-white short of that by a hair, and there pure black or white steps in.
 */
export function inkOn(fill: string, wanted: string): string {
  const readable = readableTextOn(fill) ?? wanted;
  const reads = (ink: string) => (contrast(ink, fill) ?? 21) >= TEXT_CONTRAST;
  return [wanted, readable].find(reads) ?? (readable === NEAR_BLACK ? '#000000' : '#ffffff');
}

/** The tint itself where it stands out from the surface, else the nearest lightness of it that does. */
export function legible(tint: string, surface: string): string {
  const reads = (ink: string) => (contrast(ink, surface) ?? 21) >= TEXT_CONTRAST;
  const hsl = hexToHsl(tint);
  if (!hsl || reads(tint)) return tint;
  const [hue, saturation, start] = hsl;
  const step = readableTextOn(surface) === NEAR_BLACK ? -1 : 1;
  let lightness = start;
  do lightness += step;
  while (lightness > 0 && lightness < 100 && !reads(hslToHex(hue, saturation, lightness)));
  return hslToHex(hue, saturation, lightness);
}

interface Surfaces {
  background: string;
  card: string | null;
}

/** A brand's background as page and card: deep shades for the dark scheme, a breath of it for the light. */
export function deriveSurfaces(hex: Hex, scheme: Scheme): Surfaces | null {
  const hsl = hexToHsl(hex);
  if (!hsl) return null;
  const [hue, saturation] = hsl;
  if (scheme === 'dark')
    return { background: hslToHex(hue, saturation, 6), card: hslToHex(hue, saturation, 11) };
  return { background: hslToHex(hue, Math.min(saturation, 14), 96.5), card: null };
}

interface ThemeColors {
  backgroundHex?: string | null;
  accentHex?: string | null;
}

const cssTriplet = ([hue, saturation, lightness]: Hsl) => `${hue} ${saturation}% ${lightness}%`;

/** A web page's colour variables for the two brand colours; null when neither is valid. */
export function buildColorThemeCss({ backgroundHex, accentHex }: ThemeColors): string | null {
  const light: string[] = [];
  const dark: string[] = [];

  const page = hexToHsl(deriveSurfaces(backgroundHex, 'light')?.background);
  const surfaces = deriveSurfaces(backgroundHex, 'dark');
  const [darkPage, card] = [hexToHsl(surfaces?.background), hexToHsl(surfaces?.card)];
  if (page && darkPage && card) {
    light.push(`--background: ${cssTriplet(page)};`);
    dark.push(`--background: ${cssTriplet(darkPage)};`, `--card: ${cssTriplet(card)};`);
    const [hue, saturation, lightness] = card;
    const sidebar = [
      `--sidebar: ${cssTriplet(card)};`,
      '--sidebar-foreground: 60 9.1% 97.8%;',
      '--sidebar-muted: 24 5.4% 63.9%;',
      `--sidebar-accent: ${cssTriplet([hue, saturation, Math.min(lightness + 6, 100)])};`,
    ];
    light.push(...sidebar);
    dark.push(...sidebar);
  }

  const accent = hexToHsl(accentHex);
  if (accent) {
    const ink = readableTextOn(accentHex) === NEAR_BLACK ? '240 10% 3.9%' : '0 0% 98%';
    const primary = [`--primary: ${cssTriplet(accent)};`, `--primary-foreground: ${ink};`];
    light.push(...primary);
    dark.push(...primary);
  }

  const blocks = [
    light.length > 0 && `:root { ${light.join(' ')} }`,
    dark.length > 0 && `.dark { ${dark.join(' ')} }`,
  ];
  return blocks.filter(Boolean).join('\n') || null;
}
