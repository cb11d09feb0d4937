import {
  SITE_ELEMENT_SLOTS,
  SITE_ELEMENT_TYPES,
  SITE_FONT_FAMILIES,
  SITE_HEX_COLOUR,
  SITE_TYPEFACES,
  type SiteElementType,
  type SiteTypeface,
} from './site-vocabulary';

/** "#1d4ed8" for a colour in whatever case; null for anything else. */
export function siteHexColour(value?: string | null): string | null {
  const colour = (value ?? '').trim();
  return SITE_HEX_COLOUR.test(colour) ? colour.toLowerCase() : null;
}

/** The text colour that reads on the background, by the relative luminance of WCAG 2. */
export function siteInkOn(background: string): '#111111' | '#ffffff' {
  const colour = siteHexColour(background);
  if (!colour) return '#ffffff';
  const light = (at: number) => {
    const channel = Number.parseInt(colour.slice(at, at + 2), 16) / 255;
    return channel <= 0.03928 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
  };
  const luminance = 0.2126 * light(1) + 0.7152 * light(3) + 0.0722 * light(5);
  return luminance > 0.179 ? '#111111' : '#ffffff';
}

/** Reads a stored typeface, also under the names that older sites carry. */
export function resolveSiteTypeface(value: unknown): SiteTypeface {
  if (value === 'serif') return 'classic';
  if (value === 'mono') return 'sturdy';
  return SITE_TYPEFACES.find((typeface) => typeface === value) ?? 'modern';
}

export function isSiteElementType(value: unknown): value is SiteElementType {
  return SITE_ELEMENT_TYPES.some((type) => type === value);
}

export function siteElementSlots(type: string): readonly string[] {
  return (isSiteElementType(type) && SITE_ELEMENT_SLOTS[type]) || [];
}

export function isSiteFontFamily(value: unknown): value is string {
  return SITE_FONT_FAMILIES.some(({ name }) => name === value);
}
