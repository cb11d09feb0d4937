/**
 * Ties each trade to the template families offered for it and to its colours. The order of the
 * trades here, and of the families within a trade, gives the order of SITE_TEMPLATE_KEYS. A trade
 * added here doesn't compile until both records have an entry for it. Keys use the trade's name as
 * it stands, while web addresses use the hyphenated form from industrySlug, which industryFromSlug
 * reads back.
 */
export const SITE_INDUSTRIES = [
  'plumbing',
  'electrical',
  'hvac',
  'roofing',
  'cleaning',
  'landscaping',
  'painting',
  'handyman',
  'locksmith',
  'pestControl',
  'carpentry',
  'windowCleaning',
  'autoRepair',
  'solar',
  'removals',
] as const;
export type SiteIndustry = (typeof SITE_INDUSTRIES)[number];

/**
 * A family added here gives no template key until some trade in TEMPLATES_OFFERED lists it.
 */
export const TEMPLATE_FAMILIES = ['studio', 'bold', 'local', 'rapid', 'editorial', 'fresh'] as const;
export type TemplateFamily = (typeof TEMPLATE_FAMILIES)[number];

/** The families that suit each trade, the most fitting first. */
export const TEMPLATES_OFFERED: Record<SiteIndustry, readonly TemplateFamily[]> = {
  plumbing: ['studio', 'rapid', 'local'],
  electrical: ['studio', 'bold', 'rapid'],
  hvac: ['studio', 'fresh'],
  roofing: ['bold', 'local'],
  cleaning: ['fresh', 'local'],
  landscaping: ['editorial', 'fresh', 'local'],
  painting: ['editorial', 'studio'],
  handyman: ['local', 'bold'],
  locksmith: ['rapid', 'bold'],
  pestControl: ['rapid', 'studio'],
  carpentry: ['editorial', 'bold'],
  windowCleaning: ['fresh', 'local'],
  autoRepair: ['bold', 'rapid'],
  solar: ['studio', 'fresh'],
  removals: ['studio', 'local'],
};

/**
 * The type takes any string. The palettes below keep to six digits in lower case, the form that
 * siteHexColour returns.
 */
export interface TemplatePalette {
  primary: string;
  secondary: string;
  accent: string;
}

export const TEMPLATE_PALETTES: Record<SiteIndustry, TemplatePalette> = {
  plumbing: { primary: '#1d4ed8', secondary: '#0f172a', accent: '#f59e0b' },
  electrical: { primary: '#f59e0b', secondary: '#111827', accent: '#3b82f6' },
  hvac: { primary: '#0891b2', secondary: '#0c4a6e', accent: '#f97316' },
  roofing: { primary: '#b91c1c', secondary: '#1c1917', accent: '#f59e0b' },
  cleaning: { primary: '#0ea5e9', secondary: '#0f3d5c', accent: '#84cc16' },
  landscaping: { primary: '#15803d', secondary: '#14532d', accent: '#ca8a04' },
  painting: { primary: '#7c3aed', secondary: '#1e1b4b', accent: '#f472b6' },
  handyman: { primary: '#ea580c', secondary: '#1f2937', accent: '#0ea5e9' },
  locksmith: { primary: '#dc2626', secondary: '#111111', accent: '#facc15' },
  pestControl: { primary: '#16a34a', secondary: '#052e16', accent: '#f59e0b' },
  carpentry: { primary: '#92400e', secondary: '#292524', accent: '#65a30d' },
  windowCleaning: { primary: '#0284c7', secondary: '#082f49', accent: '#22d3ee' },
  autoRepair: { primary: '#e11d48', secondary: '#0b0b0f', accent: '#fbbf24' },
  solar: { primary: '#f59e0b', secondary: '#0f172a', accent: '#10b981' },
  removals: { primary: '#4f46e5', secondary: '#1e1b4b', accent: '#f97316' },
};

/** "plumbing.studio" and so on. */
export const SITE_TEMPLATE_KEYS: readonly string[] = SITE_INDUSTRIES.flatMap((industry) =>
  TEMPLATES_OFFERED[industry].map((family) => `${industry}.${family}`),
);

/** How a trade is written in a web address: "pest-control". */
export function industrySlug(industry: SiteIndustry): string {
  // Each capital gets a hyphen of its own, so "autoRepair" becomes "auto-repair". Two capitals in
  // a row would be parted as well, and one at the start would put a hyphen first.
  return industry.replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`);
}

/**
 * Compares the slug of each trade instead of undoing the hyphens, so a trade has one address:
 * "pestControl" and "Pest-Control" both give null.
 */
export function industryFromSlug(slug: string): SiteIndustry | null {
  return SITE_INDUSTRIES.find((industry) => industrySlug(industry) === slug) ?? null;
}
