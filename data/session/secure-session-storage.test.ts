import { beforeEach, expect, test, vi } from 'vitest';
import { getSecret } from '@/platform/secure-store';
import {
  chunkedSecureStorage,
  defaultSessionKeyFor,
  SESSION_KEY,
  withEarlierKeys,
} from './secure-session-storage';

/** A phone's secure store takes its time for each entry, and not always the same. */
const { store } = vi.hoisted(() => ({ store: new Map<string, string>() }));
vi.mock('@/platform/secure-store', () => {
  const take = () => new Promise((resolve) => setTimeout(resolve, Math.random() * 3));
  return {
    getSecret: vi.fn((key: string) => take().then(() => store.get(key) ?? null)),
    setSecret: (key: string, value: string) => take().then(() => void store.set(key, value)),
    deleteSecret: (key: string) => take().then(() => void store.delete(key)),
  };
});
beforeEach(() => store.clear());

const stored = () => Object.fromEntries([...store].map(([key, value]) => [key, value.length]));

test('a long value is kept in chunks that a shorter one leaves none of', async () => {
  const long = `${'abc'.repeat(1000)}d`;
  await chunkedSecureStorage.setItem('k', long);
  expect(stored()).toEqual({ 'k.0': 1500, 'k.1': 1500, 'k.2': 1, 'k.chunks': 1 });
  expect(await chunkedSecureStorage.getItem('k')).toBe(long);

  await chunkedSecureStorage.setItem('k', 'short');
  expect(stored()).toEqual({ 'k.0': 5, 'k.chunks': 1 });
  await chunkedSecureStorage.removeItem('k');
  expect(store.size).toBe(0);
});

test('no chunk ends inside a character', async () => {
  const name = `${'n'.repeat(1499)}🔧${'n'.repeat(1499)}🔧`;
  await chunkedSecureStorage.setItem('k', name);
  for (const chunk of store.values()) expect(chunk.isWellFormed()).toBe(true);
  expect(await chunkedSecureStorage.getItem('k')).toBe(name);
});

test.each(['0', '-2', 'abc'])(
  'a manifest of "%s" counts as none: the whole value is read',
  async (manifest) => {
    store.set('k', 'whole').set('k.chunks', manifest);
    expect(await chunkedSecureStorage.getItem('k')).toBe('whole');
  },
);

test('a value with a missing chunk is gone, and its remains with it', async () => {
  store.set('k.chunks', '2').set('k.1', 'half').set('k', 'older');
  expect(await chunkedSecureStorage.getItem('k')).toBeNull();
  expect(stored()).toEqual({ k: 5 });
});

test('reads that fall into a write find the old value or the new one', async () => {
  const values = ['a', 'b', 'c'].map((letter) => letter.repeat(4000));
  await chunkedSecureStorage.setItem('k', values[0] ?? '');
  const writes = values.map((value) => chunkedSecureStorage.setItem('k', value));
  const reads = await Promise.all(
    Array.from({ length: 20 }, async (_, wait) => {
      await new Promise((resolve) => setTimeout(resolve, wait * 2));
      return chunkedSecureStorage.getItem('k');
    }),
  );
  await Promise.all(writes);
  for (const read of reads) expect(values).toContain(read);
});

test('many requests at once ask the phone for the session once, and never get one from before a change', async () => {
  await chunkedSecureStorage.setItem('k', 'old');
  vi.mocked(getSecret).mockClear();
  const early = Array.from({ length: 20 }, () => chunkedSecureStorage.getItem('k'));
  const change = chunkedSecureStorage.setItem('k', 'new');
  const late = Array.from({ length: 20 }, () => chunkedSecureStorage.getItem('k'));
  expect(new Set(await Promise.all(early))).toEqual(new Set(['old']));
  expect(new Set(await Promise.all(late))).toEqual(new Set(['new']));
  await change;
  // The count of its chunks and the one that there is, twice; the change looks for old ones.
  expect(getSecret).toHaveBeenCalledTimes(5);
});

test('a session of an earlier build is taken over, and goes with the sign-out', async () => {
  const earlierKey = defaultSessionKeyFor('https://abcd.backend.example/path');
  expect(earlierKey).toBe('sb-abcd-auth-token');
  const storage = withEarlierKeys(chunkedSecureStorage, [earlierKey, null, SESSION_KEY]);
  store.set('sb-abcd-auth-token', 'session').set('sb-abcd-auth-token-user', 'user');

  expect(await storage.getItem('other')).toBeNull();
  expect(await storage.getItem(SESSION_KEY)).toBe('session');
  expect(await storage.getItem(`${SESSION_KEY}-user`)).toBe('user');
  expect(store.get(`${SESSION_KEY}.0`)).toBe('session');

  // A read beside the removal must not bring the session back.
  await Promise.all([storage.removeItem(SESSION_KEY), storage.getItem(SESSION_KEY)]);
  expect(await storage.getItem(SESSION_KEY)).toBeNull();
});

test.each([undefined, '', 'not an address'])('%s has no default key', (url) => {
  expect(defaultSessionKeyFor(url)).toBeNull();
});
