/** No real site can have this origin. */
const PLACEHOLDER_ORIGIN = 'https://this-site.invalid';

/** Where to go after signing in: a path of this site, whatever the address asked for. */
export function safeNextPath(value: unknown): string {
  if (typeof value !== 'string' || !value.startsWith('/')) return '/';
  const url = URL.parse(value, PLACEHOLDER_ORIGIN);
  // "/.//host" resolves to the path "//host", which a browser would take for another site.
  if (url?.origin !== PLACEHOLDER_ORIGIN || url.pathname.startsWith('//')) return '/';
  return url.pathname + url.search + url.hash;
}

/** JSON that cannot end the script element in which it stands. */
export function jsonForScript(value: unknown): string {
  const json: string | undefined = JSON.stringify(value);
  if (json === undefined) throw new TypeError('Nothing has no JSON form.');
  return json.replaceAll('<', '\\u003c').replaceAll('\u2028', '\\u2028').replaceAll('\u2029', '\\u2029');
}
