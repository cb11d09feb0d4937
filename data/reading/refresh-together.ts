import { hashKey, type Query, type QueryClient, type QueryKey } from '@tanstack/react-query';

const BURST = 250;
const due = new Map<string, QueryKey>();
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Refreshes the queries that begin with any of the keys. News come in bursts that name the same ones over and
 * over, from a long outbox or from the office: after the first time they are refreshed together.
 */
export function refreshTogether(client: QueryClient, keys: readonly QueryKey[]): void {
  for (const key of keys) due.set(hashKey(key), key);
  if (!timer) refreshDue(client);
}

function refreshDue(client: QueryClient): void {
  const keys = [...due.values()];
  due.clear();
  timer = keys.length > 0 ? setTimeout(refreshDue, BURST, client) : undefined;
  const cache = client.getQueryCache();
  // A read under way ends first: news that come faster than a slow line answers would start it anew for ever.
  const busy = new Set(keys.flatMap((queryKey) => cache.findAll({ queryKey, fetchStatus: 'fetching' })));
  for (const { queryHash, queryKey } of busy) due.set(queryHash, queryKey);
  for (const queryKey of keys) {
    const filters = { queryKey, predicate: (query: Query) => !busy.has(query) };
    void client.invalidateQueries(filters, { cancelRefetch: false });
  }
}
