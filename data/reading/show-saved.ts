import type { QueryClient, QueryKey } from '@tanstack/react-query';

/** Shows what has been saved until it is read again. A read that is under way would bring the old state back. */
export async function showSaved<Data>(
  client: QueryClient,
  queryKey: QueryKey,
  change: (shown: Data) => Data,
): Promise<void> {
  await client.cancelQueries({ queryKey });
  client.setQueriesData<Data>({ queryKey }, (shown) => shown && change(shown));
}
