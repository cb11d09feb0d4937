/**
 * Turns postal addresses into one line of text and stops or coordinates into links for Google
 * Maps, Apple Maps and Waze. The link builders choose a page and its parameters, then leave the
 * encoding to `link`.
 */
export interface PostalAddress {
  line1?: string | null;
  line2?: string | null;
  city?: string | null;
  region?: string | null;
  postalCode?: string | null;
  country?: string | null;
}

export function formatAddressOneLine(address: PostalAddress): string {
  const { line1, line2, city, region, postalCode, country } = address;
  // Drops null, undefined and "" alike, so no stray commas appear.
  return [line1, line2, city, region, postalCode, country].filter(Boolean).join(', ');
}

const GOOGLE_MAPS = 'https://www.google.com';
const APPLE_MAPS = 'https://maps.apple.com';
const WAZE = 'https://waze.com';

/** A route through the stops, the last of them its destination; "" without any stop. */
export function googleMapsDirectionsUrl(stops: readonly (string | null | undefined)[]): string {
  // Blanks must go before the pop, or an empty last stop would be taken for the destination. The
  // filter also makes a new array, so the pop leaves the caller's list alone.
  const places = stops.filter((stop) => stop != null && stop !== '');
  const destination = places.pop();
  if (!destination) return '';
  const query: Record<string, string> = { api: '1', destination };
  if (places.length > 0) query.waypoints = places.join('|');
  return link(`${GOOGLE_MAPS}/maps/dir/`, query);
}

export function googleMapsSearchUrl(latitude: number, longitude: number): string {
  return link(`${GOOGLE_MAPS}/maps/search/`, { api: '1', query: `${latitude},${longitude}` });
}

export function googleMapsNavigateUrl(latitude: number, longitude: number): string {
  const destination = `${latitude},${longitude}`;
  return link(`${GOOGLE_MAPS}/maps/dir/`, { api: '1', destination, travelmode: 'driving' });
}

export function appleMapsNavigateUrl(latitude: number, longitude: number): string {
  return link(`${APPLE_MAPS}/`, { daddr: `${latitude},${longitude}`, dirflg: 'd' });
}

export function wazeNavigateUrl(latitude: number, longitude: number): string {
  return link(`${WAZE}/ul`, { ll: `${latitude},${longitude}`, navigate: 'yes' });
}

/**
 * URLSearchParams escapes the values, so "51.5,-0.12" becomes "51.5%2C-0.12".
 */
const link = (page: string, query: Record<string, string>) => `${page}?${new URLSearchParams(query)}`;
