import { hashKey, type QueryClient, type QueryKey } from '@tanstack/react-query';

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
  timer = due.size > 0 ? setTimeout(refreshDue, BURST, client) : undefined;
  for (const queryKey of due.values()) void client.invalidateQueries({ queryKey });
  due.clear();
}
