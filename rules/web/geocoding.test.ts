/*
 * Checks address lookups against a stubbed fetch and a fake clock, so nothing reaches the network
 * and the waits between requests take no real time. The geocode helper queues the answers, starts
 * the lookup and runs the timers; searches then shows which queries went out, and in what order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { geocodeAddress } from './geocoding';

const address = { line1: '4 Mill Lane', line2: '', city: 'Ely', postalCode: 'CB7 4EJ', country: 'GB' };
const found = [{ lat: '52.4', lon: '0.26' }];
const answer = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status });

const fetched = vi.fn<typeof fetch>();
/**
 * Cuts off the fixed start of the URL, leaving the encoded query to compare.
 */
const searches = () => fetched.mock.calls.map(([url]) => String(url).split('limit=1&')[1]);

/**
 * The empty second line and the absent region leave no parameter behind.
 */
const FIELDS = 'street=4+Mill+Lane&city=Ely&postalcode=CB7+4EJ&country=GB';
const ONE_LINE = 'q=4+Mill+Lane%2C+Ely%2C+CB7+4EJ%2C+GB';

/**
 * Answers are used up in the order given, one for each request; an Error makes fetch reject.
 */
async function geocode(asked: Parameters<typeof geocodeAddress>[0], ...answers: (Response | Error)[]) {
  for (const next of answers) {
    if (next instanceof Error) fetched.mockRejectedValueOnce(next);
    else fetched.mockResolvedValueOnce(next);
  }
  // Not awaited yet: the lookup may be waiting for a timer that fires only once the next line
  // moves the clock.
  const result = geocodeAddress(asked);
  await vi.runAllTimersAsync();
  return result;
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', fetched);
});

afterEach(async () => {
  // Has to come before the real timers return, as only the fake clock can be advanced.
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  vi.unstubAllGlobals();
  fetched.mockReset();
});

test('an address is found by its fields', async () => {
  expect(await geocode(address, answer(found))).toEqual({ ok: true, lat: 52.4, lng: 0.26 });
  expect(searches()).toEqual([FIELDS]);
});

test.each([
  ['finds nothing', answer([])],
  ['is refused', answer({}, 400)],
  ['gives no position', answer([{ lat: '', lon: '0.26' }])],
])('when the search by fields %s, the whole address is searched', async (_case, first) => {
  expect(await geocode(address, first, answer(found))).toEqual({ ok: true, lat: 52.4, lng: 0.26 });
  expect(searches()).toEqual([FIELDS, ONE_LINE]);
});

const refused = Object.assign(new Error('connect refused'), { code: 'ECONNREFUSED' });

// A failure worth retrying ends the lookup at once, so the one-line search is not sent.
test.each([
  ['Nominatim returned 503', answer({}, 503)],
  ['Nominatim returned 429', answer({}, 429)],
  ['fetch failed: ECONNREFUSED connect refused', new Error('fetch failed', { cause: refused })],
])('%s: worth another try later', async (reason, failure) => {
  expect(await geocode(address, failure)).toEqual({ ok: false, reason, retryable: true });
  expect(searches()).toEqual([FIELDS]);
});

test('without an address nothing is asked', async () => {
  const reason = { key: 'errors.geocoding.noAddress' };
  expect(await geocode({ line1: '', city: null })).toEqual({ ok: false, reason, retryable: false });
  expect(fetched).not.toHaveBeenCalled();
});

test('requests keep their distance, also when lookups overlap and a timer is late', async () => {
  const startedAt: number[] = [];
  // Builds a new Response for each call, because a body can be read only once.
  fetched.mockImplementation(async () => {
    startedAt.push(performance.now());
    return answer([]);
  });
  // Taken before the spy replaces it, so the late timer still runs on the fake clock.
  const onTime = setTimeout;
  vi.spyOn(globalThis, 'setTimeout').mockImplementationOnce((work, ms = 0) => onTime(work, ms + 500));
  // Both lookups find nothing by fields and search again by one line: four requests, hence three
  // gaps.
  const lookups = Promise.all([geocodeAddress(address), geocodeAddress(address)]);
  await vi.runAllTimersAsync();
  await lookups;
  const gaps = startedAt.slice(1).map((at, index) => at - (startedAt[index] ?? 0));
  expect(gaps).toHaveLength(3);
  expect(Math.min(...gaps)).toBeGreaterThanOrEqual(1100);
});
