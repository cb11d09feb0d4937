/** The words and limits that the site builder, its pages and their checks share. */
export const SITE_HEX_COLOUR = /^#[0-9a-fA-F]{6}$/;
/**
 * Up to four digits before the point and three after it, and the unit is required: "0px" passes,
 * "0" doesn't. Units are in lower case.
 */
export const SITE_LENGTH = /^-?(?:\d{1,4}(?:\.\d{1,3})?|\.\d{1,3})(?:px|rem|em|%|vw|vh)$/;

/**
 * "classic" is also a typeface and "bold" also a template family in site-templates; the lists have
 * nothing else in common.
 */
export const SITE_TEMPLATES = ['classic', 'bold', 'split', 'minimal'] as const;

/**
 * "serif" and "mono" can't become names here: resolveSiteTypeface turns them into "classic" and
 * "sturdy" before it looks at this list.
 */
export const SITE_TYPEFACES = ['modern', 'classic', 'sturdy', 'friendly', 'craft'] as const;
export type SiteTypeface = (typeof SITE_TYPEFACES)[number];

/**
 * The names are plain strings, so a misspelt one compiles. Each must also stand in
 * SITE_FONT_FAMILIES, which a test checks.
 */
export const SITE_TYPEFACE_FAMILIES: Record<SiteTypeface, { heading: string; body: string }> = {
  modern: { heading: 'Manrope', body: 'Inter' },
  classic: { heading: 'Source Serif 4', body: 'Source Sans 3' },
  sturdy: { heading: 'Fira Sans Condensed', body: 'Fira Sans' },
  friendly: { heading: 'Comfortaa', body: 'Open Sans' },
  craft: { heading: 'Roboto Slab', body: 'Open Sans' },
};

export const SITE_CORNER_STYLES = ['square', 'rounded', 'pill'] as const;
/**
 * Keyed by the list above, so a new corner style doesn't compile until it has its class.
 */
export const SITE_CORNER_CLASS: Record<(typeof SITE_CORNER_STYLES)[number], string> = {
  square: 'rounded-none',
  rounded: 'rounded-lg',
  pill: 'rounded-3xl',
};

export const SITE_HOME_SLUG = '';

export const SITE_BREAKPOINTS = ['base', 'tablet', 'mobile'] as const;
/** The widest screens, in pixels, that count as a tablet and as a phone. */
export const SITE_TABLET_MAX = 1023;
/**
 * Widths from 640 to 1023 are thus a tablet's.
 */
export const SITE_MOBILE_MAX = 639;

/**
 * Feeds both the element types and their slots: a type added here becomes a valid element that
 * holds others under "items". One added straight to SITE_ELEMENT_TYPES holds nothing.
 */
const CONTAINER_TYPES = ['Section', 'Container', 'Stack', 'Grid', 'Box'] as const;

export const SITE_ELEMENT_TYPES = [
  ...CONTAINER_TYPES,
  'Heading',
  'Text',
  'Button',
  'Image',
  'Icon',
  'IconList',
  'Video',
  'Divider',
  'Spacer',
  'Embed',
  'Services',
  'BookingForm',
  'QuoteForm',
  'ContactForm',
  'Reviews',
  'Hours',
  'ContactDetails',
  'Map',
  'TrustBadges',
  'Faq',
  'Gallery',
  'Logo',
  'BusinessName',
  'Navigation',
  'Copyright',
] as const;
/**
 * Taken from the list that isSiteElementType searches, so the type and the check at run time can't
 * drift apart.
 */
export type SiteElementType = (typeof SITE_ELEMENT_TYPES)[number];

/** Where an element holds others. */
export const SITE_ELEMENT_SLOTS: Partial<Record<SiteElementType, readonly string[]>> = Object.fromEntries(
  CONTAINER_TYPES.map((type) => [type, ['items']]),
);

/**
 * Counts bytes, 524,288 of them, so a text with accents or emoji reaches it with fewer characters.
 */
export const SITE_DOCUMENT_MAX_BYTES = 512 * 1024;
export const SITE_DOCUMENT_MAX_DEPTH = 12;
export const SITE_DOCUMENT_MAX_NODES = 1500;

export const SITE_COLOUR_TOKENS = [
  'primary',
  'primaryInk',
  'secondary',
  'secondaryInk',
  'accent',
  'background',
  'surface',
  'text',
  'muted',
  'border',
] as const;
/**
 * The scales below look alike but differ: "full" is a radius and no shadow, "base" a font size and
 * no space, "md" a space and no font size. A value has to be checked against the list of its own
 * property.
 */
export const SITE_SHADOWS = ['none', 'sm', 'md', 'lg', 'xl'] as const;
export const SITE_RADII = ['none', 'sm', 'md', 'lg', 'xl', 'full'] as const;
export const SITE_RADIUS_ROLES = ['card', 'image', 'button'] as const;
export const SITE_FONT_SIZES = ['xs', 'sm', 'base', 'lg', 'xl', '2xl', '3xl', '4xl', '5xl', '6xl'] as const;
export const SITE_SPACES = ['none', 'xs', 'sm', 'md', 'lg', 'xl', '2xl', '3xl'] as const;
export const SITE_ANIMATIONS = ['none', 'fade', 'rise', 'zoom'] as const;

export interface SiteFontFamily {
  /**
   * isSiteFontFamily compares it exactly, capitals and blanks included: "open sans" is not found.
   */
  name: string;
  category: 'sans' | 'display' | 'condensed' | 'serif' | 'slab' | 'rounded' | 'mono';
}

/**
 * Splits at a comma with one blank after it. A list broken over two strings needs that blank at
 * the break, or two names run into one.
 */
const families = (category: SiteFontFamily['category'], names: string): SiteFontFamily[] =>
  names.split(', ').map((name) => ({ name, category }));

export const SITE_FONT_FAMILIES: readonly SiteFontFamily[] = [
  ...families(
    'sans',
    'Inter, Manrope, Open Sans, Roboto, Noto Sans, IBM Plex Sans, Source Sans 3, Fira Sans, Commissioner, ' +
      'Arimo, Ubuntu, Alegreya Sans, Didact Gothic, Geologica, Ysabeau Office',
  ),
  ...families('display', 'Noto Sans Display, Advent Pro'),
  ...families('condensed', 'Fira Sans Condensed, Roboto Condensed'),
  ...families('serif', 'Source Serif 4, Noto Serif, EB Garamond, Literata, Alegreya, Piazzolla, Tinos'),
  ...families('slab', 'Roboto Slab'),
  ...families('rounded', 'Comfortaa, M PLUS Rounded 1c'),
  ...families('mono', 'Roboto Mono'),
];
