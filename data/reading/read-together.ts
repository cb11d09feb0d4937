import type { RefetchOptions } from '@tanstack/react-query';
import type { Read } from './read-problem';

/** Several reads as one, for what needs them all: it is there once the last of them is. */
export function readTogether(reads: readonly Read<unknown>[]): Read<true> {
  const late = reads.find(({ isPending }) => isPending);
  return {
    data: reads.some(({ data }) => data === undefined) ? undefined : true,
    isPending: late !== undefined,
    error: reads.find(({ error }) => error)?.error ?? null,
    isError: reads.some(({ isError }) => isError),
    isFetchedAfterMount: reads.every(({ isFetchedAfterMount }) => isFetchedAfterMount),
    fetchStatus:
      reads.find(({ fetchStatus }) => fetchStatus === 'paused')?.fetchStatus ??
      reads.find(({ fetchStatus }) => fetchStatus === 'fetching')?.fetchStatus ??
      'idle',
    refetch: (options?: RefetchOptions) =>
      Promise.all(reads.map(({ refetch }) => refetch(options))).then(() => ({ data: true })),
  };
}
