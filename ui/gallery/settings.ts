const query = new URLSearchParams(location.search);

/** What the gallery's address asks for. */
export const settings = {
  page: query.get('page') ?? 'core',
  theme: query.get('theme') === 'dark' ? 'dark' : 'light',
  text: Number(query.get('text') ?? 1),
  language: query.get('language') ?? 'en',
  accent: query.get('accent'),
  surface: query.get('surface'),
  bare: query.has('bare'),
} as const;

export function go(change: Partial<Record<keyof typeof settings, string>>): void {
  for (const [name, value] of Object.entries(change)) query.set(name, value);
  location.search = query.toString();
}
