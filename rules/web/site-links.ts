/** Paths that the site itself uses. */
export const RESERVED_PAGE_SLUGS: ReadonlySet<string> = new Set([
  'book',
  'api',
  '_next',
  'assets',
  'deposit',
  'sitemap.xml',
  'robots.txt',
]);

const SLUG_LIMIT = 60;

/** The web-address name of a new page. */
export function toSitePageSlug(title: string): string {
  const slug = title
    .toLowerCase()
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-/, '')
    .slice(0, SLUG_LIMIT)
    .replace(/-$/, '');
  if (slug === '') return 'page';
  return RESERVED_PAGE_SLUGS.has(slug) ? `${slug}-page` : slug;
}

const BARE_DOMAIN = /^[a-z\d-]+(?:\.[a-z\d-]+)+(?:[/?#].*)?$/is;

/** The link as a menu stores it; null for one that must not stand there. */
export function safeMenuUrl(value?: string | null): string | null {
  const link = (value ?? '').trim();
  if (link.startsWith('/')) return link.startsWith('//') ? null : link;
  switch (/^([a-z][a-z\d+.-]*):/i.exec(link)?.[1]?.toLowerCase()) {
    case 'http':
    case 'https':
      return URL.parse(link)?.href ?? null;
    case 'mailto':
    case 'tel':
      return link;
    case undefined:
      return BARE_DOMAIN.test(link) ? (URL.parse(`https://${link}`)?.href ?? null) : null;
    default:
      return null;
  }
}

/** As in a menu, or an anchor on the page. */
export function safeSiteHref(value?: string | null): string | null {
  const link = (value ?? '').trim();
  if (!link.startsWith('#')) return safeMenuUrl(link);
  return /^#[a-z][\w-]{0,63}$/i.test(link) ? link : null;
}

/** Where a business's public site is: below the service's own host, or on one of its pages. */
export function businessSiteOrigin(base: string, subdomain: string): string {
  const url = URL.parse(base);
  return url?.host ? `${url.protocol}//${subdomain}.${url.host}` : `${base}/book/${subdomain}`;
}
