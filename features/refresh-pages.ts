import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { answerWithin } from '@/data/answer-within';

const LIMIT = 2000;

/**
 * Reads again what shows a changed record. A form that waits for it returns to a page that knows of the change;
 * on a poor signal the page catches up later.
 */
export function refreshPages(client: QueryClient, queryKeys: QueryKey[]): Promise<unknown> {
  const refreshed = Promise.all(queryKeys.map((queryKey) => client.invalidateQueries({ queryKey })));
  return answerWithin(LIMIT, refreshed, undefined);
}
