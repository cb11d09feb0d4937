import { deleteSecret, getSecret, setSecret } from '@/platform/secure-store';
import { createLine } from '../in-turn';

export const SESSION_KEY = 'tvl-auth-token';

/** The device's secure store refuses long values. */
const CHUNK_LENGTH = 1500;

interface SessionStorage {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
}

const manifestKey = (key: string) => `${key}.chunks`;

async function chunkKeys(key: string): Promise<string[]> {
  const count = Number.parseInt((await getSecret(manifestKey(key))) ?? '', 10);
  return count > 0 ? Array.from({ length: count }, (_, index) => `${key}.${index}`) : [];
}

async function removeChunks(key: string): Promise<void> {
  const chunks = await chunkKeys(key);
  await deleteSecret(manifestKey(key));
  await Promise.all(chunks.map(deleteSecret));
}

/** Pieces of at most `CHUNK_LENGTH`; a character of two code units stays whole, or it would be stored as "?". */
function cut(value: string): string[] {
  const pieces: string[] = [];
  for (let start = 0; start < value.length; ) {
    const end = start + CHUNK_LENGTH;
    const splits = end < value.length && /[\uD800-\uDBFF]/.test(value.charAt(end - 1));
    const piece = value.slice(start, splits ? end - 1 : end);
    pieces.push(piece);
    start += piece.length;
  }
  return pieces;
}

const chunkedStorage: SessionStorage = {
  async getItem(key) {
    const keys = await chunkKeys(key);
    if (keys.length === 0) return getSecret(key);
    const chunks = await Promise.all(keys.map(getSecret));
    if (!chunks.includes(null)) return chunks.join('');
    await removeChunks(key);
    return null;
  },

  async setItem(key, value) {
    await removeChunks(key);
    await deleteSecret(key);
    const pieces = cut(value);
    await Promise.all(pieces.map((piece, index) => setSecret(`${key}.${index}`, piece)));
    // Last, so that a value is never read from a part of its chunks.
    await setSecret(manifestKey(key), String(pieces.length));
  },

  async removeItem(key) {
    await removeChunks(key);
    await deleteSecret(key);
  },
};

/** The auth client takes no lock: a read that fell into a write would find a chunk missing and sign the member out. */
function oneAtATime(storage: SessionStorage): SessionStorage {
  const inTurn = createLine();
  /** Reads with no write between them are one: each request asks for the session, and a phone takes its time. */
  const reads = new Map<string, Promise<string | null>>();
  const change = (task: () => Promise<void>) => {
    reads.clear();
    return inTurn(task);
  };
  return {
    getItem(key) {
      const known = reads.get(key);
      if (known) return known;
      const read = inTurn(() => storage.getItem(key)).finally(() => {
        if (reads.get(key) === read) reads.delete(key);
      });
      reads.set(key, read);
      return read;
    },
    setItem: (key, value) => change(() => storage.setItem(key, value)),
    removeItem: (key) => change(() => storage.removeItem(key)),
  };
}

export const chunkedSecureStorage = oneAtATime(chunkedStorage);

/** The key under which the backend's client library keeps a session of this address when it is given none. */
export function defaultSessionKeyFor(url: string | undefined): string | null {
  if (!url || !URL.canParse(url)) return null;
  return `sb-${new URL(url).hostname.split('.')[0]}-auth-token`;
}

/** Takes over a session that an earlier build left under another key. */
export function withEarlierKeys(storage: SessionStorage, earlierKeys: (string | null)[]): SessionStorage {
  const keys = [...new Set(earlierKeys)].filter((key) => key && key !== SESSION_KEY);
  const earlierNames = (key: string) =>
    key.startsWith(SESSION_KEY) ? keys.map((earlier) => `${earlier}${key.slice(SESSION_KEY.length)}`) : [];

  return oneAtATime({
    async getItem(key) {
      const value = await storage.getItem(key);
      if (value !== null) return value;
      for (const name of earlierNames(key)) {
        const earlier = await storage.getItem(name);
        if (earlier === null) continue;
        await storage.setItem(key, earlier);
        return earlier;
      }
      return null;
    },

    setItem: (key, value) => storage.setItem(key, value),

    async removeItem(key) {
      await storage.removeItem(key);
      for (const name of earlierNames(key)) await storage.removeItem(name);
    },
  });
}
