import { dehydrate, hydrate, notifyManager, type Query, QueryClient } from '@tanstack/react-query';
import { watchAppState } from '@/platform/app-state';
import { DAY_MS } from '@/rules';
import { readJson, removeJson, writeJson } from '../file-store';
import { withSameRights } from '../session/rights';
import { isKeptOnPhone } from './data-sets';
import { packMaps, unpackMaps } from './json-maps';

// A button shows that it is busy before a second tap can reach it.
notifyManager.setScheduler(queueMicrotask);

export function createQueryClient(): QueryClient {
  return new QueryClient({
    defaultOptions: {
      queries: {
        staleTime: 60_000,
        gcTime: DAY_MS,
        retry: 2,
        retryDelay: (failures) => Math.min(1000 * 2 ** failures, 8000),
        refetchOnMount: 'always',
        // Wraps the read of every query.
        persister: (read, context) => withSameRights(() => read(context)),
      },
      // Whether a write waits for a signal is `performOrQueue`'s to decide.
      mutations: { networkMode: 'always' },
    },
  });
}

const DOCUMENT = 'query-cache';
const VERSION = 2;
const MAX_AGE = 3 * DAY_MS;
const SAVE_DELAY = 3000;

interface SavedCache {
  version: number;
  savedAt: number;
  state: ReturnType<typeof dehydrate>;
}

/** Fills the client with what was last saved; a file that is too old or damaged restores nothing. */
export async function restoreCache(client: QueryClient): Promise<void> {
  const saved = await readJson<SavedCache>(DOCUMENT);
  if (saved?.version !== VERSION || !(Date.now() - saved.savedAt <= MAX_AGE)) return;
  try {
    hydrate(client, saved.state, { defaultOptions: { deserializeData: unpackMaps } });
  } catch (error) {
    console.warn('[offline] the saved data could not be restored', error);
  }
}

let saving: { client: QueryClient; dropPending: () => void } | undefined;

/** Saves the client's data a few seconds after it changes, or as the app leaves the front; gives what stops that. */
export function startPersisting(client: QueryClient): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const unsubscribe = client.getQueryCache().subscribe(({ type }) => {
    // A screen that comes, goes or is drawn anew, as at each key typed, changes nothing that is saved.
    if (type.startsWith('observer')) return;
    timer ??= setTimeout(() => {
      timer = undefined;
      void save(client);
    }, SAVE_DELAY);
  });
  const dropPending = () => {
    clearTimeout(timer);
    timer = undefined;
  };
  const stopWatching = watchAppState((active) => {
    // In the background the system may end the app at any moment.
    if (active || !timer) return;
    dropPending();
    void save(client);
  });
  const current = { client, dropPending };
  saving = current;
  return () => {
    unsubscribe();
    stopWatching();
    dropPending();
    if (saving === current) saving = undefined;
  };
}

function save(client: QueryClient): Promise<void> {
  const state = dehydrate(client, {
    shouldDehydrateMutation: () => false,
    shouldDehydrateQuery: ({ queryKey, state }: Query) =>
      state.data !== undefined && isKeptOnPhone(queryKey) && Date.now() - state.dataUpdatedAt <= MAX_AGE,
    serializeData: packMaps,
  });
  // A refetch that failed for want of a signal is no reason to lose the data fetched before.
  for (const query of state.queries) {
    query.state = {
      ...query.state,
      status: 'success',
      error: null,
      fetchFailureCount: 0,
      fetchFailureReason: null,
    };
  }
  const saved: SavedCache = { version: VERSION, savedAt: Date.now(), state };
  return writeJson(DOCUMENT, saved);
}

/**
 * Forgets what was fetched for the member who leaves, in memory and on the phone. The file is deleted: an empty one
 * could not take its place on a full phone.
 */
export function clearCache(): Promise<void> {
  if (saving) {
    void saving.client.cancelQueries();
    saving.client.clear();
    saving.dropPending();
  }
  return removeJson(DOCUMENT);
}
