import { type KeyedMessage, message } from '@/i18n';

interface GeocodableAddress {
  line1?: string | null;
  line2?: string | null;
  city?: string | null;
  region?: string | null;
  postalCode?: string | null;
  country?: string | null;
}

export type GeocodingResult =
  | { ok: true; lat: number; lng: number }
  /** `retryable`: the same request may succeed later. */
  | { ok: false; reason: KeyedMessage | string; retryable: boolean };

interface Place {
  lat?: string;
  lon?: string;
}

const SEARCH_URL = 'https://nominatim.openstreetmap.org/search?format=json&limit=1&';
/** Whom the search service may write to: it shuts out callers that can't be reached. */
const SUPPORT_EMAIL = process.env.SUPPORT_EMAIL || 'support@tavrel.example';
const REQUEST_SPACING_MS = 1100;
const TIMEOUT_MS = 4000;

/** When the last request began. The next one waits for that, and not for when it was to begin: timers are late. */
let lastBegun = Promise.resolve(Number.NEGATIVE_INFINITY);

/** Finds an address on the map, first field by field and then as one line. Never throws. */
export async function geocodeAddress(address: GeocodableAddress): Promise<GeocodingResult> {
  const { line1, line2, city, region, postalCode, country } = address;
  const fields = Object.entries({
    street: [line1, line2].filter(Boolean).join(' ').trim(),
    city,
    state: region,
    postalcode: postalCode,
    country,
  }).flatMap(([name, value]) => (value ? [[name, value]] : []));
  if (fields.length > 0) {
    const result = await search(fields);
    if (result.ok || result.retryable) return result;
  }
  const wholeAddress = [line1, line2, city, region, postalCode, country].filter(Boolean).join(', ');
  if (wholeAddress.trim()) return search([['q', wholeAddress]]);
  return { ok: false, reason: message('errors.geocoding.noAddress'), retryable: false };
}

async function search(parameters: string[][]): Promise<GeocodingResult> {
  try {
    const response = await inTurn(async () =>
      fetch(`${SEARCH_URL}${new URLSearchParams(parameters)}`, {
        headers: { 'User-Agent': `Tavrel/1.0 (${SUPPORT_EMAIL})` },
        signal: AbortSignal.timeout(TIMEOUT_MS),
      }),
    );
    if (!response.ok) {
      const retryable = response.status === 429 || response.status >= 500;
      return { ok: false, reason: `Nominatim returned ${response.status}`, retryable };
    }
    const places: (Place | null)[] | null = await response.json();
    return readPlace(places?.[0]);
  } catch (error) {
    return { ok: false, reason: describeFailure(error), retryable: true };
  }
}

async function inTurn(request: () => Promise<Response>): Promise<Response> {
  const begun = lastBegun.then(async (last) => {
    const left = () => last + REQUEST_SPACING_MS - performance.now();
    while (left() > 0) await new Promise((resolve) => setTimeout(resolve, Math.ceil(left())));
    return { answer: request(), at: performance.now() };
  });
  lastBegun = begun.then(({ at }) => at);
  return (await begun).answer;
}

function readPlace(place: Place | null | undefined): GeocodingResult {
  if (!place) return { ok: false, reason: message('errors.geocoding.addressNotFound'), retryable: false };
  // An empty text would read as 0, a place in the sea.
  const lat = Number(place.lat || Number.NaN);
  const lng = Number(place.lon || Number.NaN);
  if (Number.isFinite(lat) && Number.isFinite(lng)) return { ok: true, lat, lng };
  return { ok: false, reason: 'Nominatim returned coordinates that are not numbers', retryable: false };
}

/** A failed connection tells what went wrong only in its cause. */
function describeFailure(error: unknown): string {
  if (!(error instanceof Error)) return 'Geocoding failed';
  const { cause } = error;
  if (!(cause instanceof Error) || !cause.message) return error.message;
  const code = 'code' in cause && typeof cause.code === 'string' ? `${cause.code} ` : '';
  return `${error.message}: ${code}${cause.message}`;
}
