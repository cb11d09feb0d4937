import 'fake-indexeddb/auto';
import { type QueryClient, type QueryKey, QueryObserver } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readJson, writeJson } from '../file-store';
import { clearCache, createQueryClient, restoreCache, startPersisting } from './query-client';

const DAY = 86_400_000;
let client: QueryClient;
let stop: () => void;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  client = createQueryClient();
  stop = startPersisting(client);
});
afterEach(() => {
  stop();
  client.clear();
  vi.useRealTimers();
});

/** The client of the next start of the app. */
async function restart() {
  const next = createQueryClient();
  await restoreCache(next);
  return next;
}

async function fail(queryKey: QueryKey) {
  const queryFn = () => Promise.reject(new TypeError('Network request failed'));
  await client.fetchQuery({ queryKey, queryFn, retry: false }).catch(() => undefined);
}

test('the next start has the saved data sets as they were, maps and all', async () => {
  const stages = new Map([['done', [{ id: 1, by: new Map([['a', 1]]) }]]]);
  client.setQueryData(['workflow-stages', 'b'], { stages, none: null });
  const writtenByHand = [{ __map__: [5] }, { __map__: { by: stages } }];
  client.setQueryData(['job-checklists', 'j'], writtenByHand);
  client.setQueryData(['money'], ['not saved']);
  await fail(['customers']);
  await vi.advanceTimersByTimeAsync(3000);

  const next = await restart();
  expect(next.getQueryData(['workflow-stages', 'b'])).toEqual({ stages, none: null });
  expect(next.getQueryData(['job-checklists', 'j'])).toEqual(writtenByHand);
  expect(next.getQueryCache().getAll()).toHaveLength(2);
});

test('what was not read for three days is not saved again, however often the rest is', async () => {
  client.setQueryData(['jobs'], ['Boiler']);
  await vi.advanceTimersByTimeAsync(3 * DAY);
  client.setQueryData(['customers'], ['Grace']);
  await vi.advanceTimersByTimeAsync(3000);
  const next = await restart();
  expect(next.getQueryData(['customers'])).toEqual(['Grace']);
  expect(next.getQueryData(['jobs'])).toBeUndefined();
});

test('a refetch that fails for want of a signal does not cost the data fetched before', async () => {
  client.setQueryData(['jobs'], ['Boiler']);
  await fail(['jobs']);
  await vi.advanceTimersByTimeAsync(3000);
  const next = await restart();
  expect(next.getQueryState(['jobs'])).toMatchObject({ data: ['Boiler'], status: 'success', error: null });
});

test('many changes make one save, three seconds after the first', async () => {
  const savedAt = async () => (await readJson<{ savedAt: number }>('query-cache'))?.savedAt;
  const begun = Date.now();
  for (let change = 0; change < 10; change++) {
    client.setQueryData(['jobs'], [change]);
    await vi.advanceTimersByTimeAsync(100);
  }
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await savedAt()).toBe(begun + 3000);

  // A screen that is drawn anew at each key typed gives its query new options every time.
  const screen = new QueryObserver(client, { queryKey: ['jobs'], enabled: false });
  const leave = screen.subscribe(() => undefined);
  for (const limit of [1, 2]) screen.setOptions({ queryKey: ['jobs'], enabled: false, meta: { limit } });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await savedAt()).toBe(begun + 3000);
  leave();
});

test('what was read just before the app left the front is there at the next start, searches are not', async () => {
  client.setQueryData(['business-settings', 'b'], { currency: 'GBP' });
  client.setQueryData(['customers', 'b', '', 'recent'], ['all']);
  client.setQueryData(['customers', 'b', 'gra', 'recent'], ['Grace']);
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
  visibility.mockRestore();
  const next = await restart();
  expect(
    next
      .getQueryCache()
      .getAll()
      .map(({ queryKey }) => queryKey),
  ).toEqual([
    ['business-settings', 'b'],
    ['customers', 'b', '', 'recent'],
  ]);
});

test.each<[string, { savedAt?: number; version?: number; state?: object }, string[] | undefined]>([
  ['three days old', { savedAt: -3 * DAY }, ['Boiler']],
  ['older', { savedAt: -3 * DAY - 1 }, undefined],
  ['of another version', { version: 1 }, undefined],
  ['damaged', { state: { queries: [{ queryKey: ['jobs'] }] } }, undefined],
])('a saved file that is %s', async (_, { savedAt = 0, ...change }, data) => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  client.setQueryData(['jobs'], ['Boiler']);
  await vi.advanceTimersByTimeAsync(3000);
  const saved = await readJson<object>('query-cache');
  await writeJson('query-cache', { ...saved, savedAt: Date.now() + savedAt, ...change });
  expect((await restart()).getQueryData(['jobs'])).toEqual(data);
});

test('after the member has left nothing comes back, neither from memory nor from a fetch under way', async () => {
  client.setQueryData(['jobs'], ['Boiler']);
  let answer = (_: string[]) => {};
  const queryFn = () => new Promise<string[]>((resolve) => (answer = resolve));
  const fetching = client.fetchQuery({ queryKey: ['customers'], queryFn }).catch(() => undefined);
  await clearCache();
  answer(['Grace Holloway']);
  await fetching;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(client.getQueryCache().getAll()).toEqual([]);
  expect((await restart()).getQueryCache().getAll()).toEqual([]);
});
