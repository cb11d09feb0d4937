import type { QueryObserverResult, RefetchOptions } from '@tanstack/react-query';
import { failure } from '../api-error';

export type ReadState = Pick<QueryObserverResult, 'isPending' | 'fetchStatus' | 'error'>;

export type Refetch = (options?: RefetchOptions) => Promise<unknown>;

/** A read as `useQuery` gives it. Its data is null when the business has no such record, or no longer. */
export type Read<Data> = ReadState &
  Pick<QueryObserverResult, 'isError' | 'isFetchedAfterMount'> & {
    data: Data | undefined;
    /** Its answer holds what `data` is from then on: a form goes out only over that. */
    refetch: (options?: RefetchOptions) => Promise<{ data: unknown }>;
  };

/** A part of what a read gives, as a read of its own. */
export const readPart = <Data, Part>(
  read: Omit<Read<Data>, 'refetch'> & {
    refetch: (options?: RefetchOptions) => Promise<{ data: Data | undefined }>;
  },
  take: (data: Data) => Part,
): Read<Part> => {
  const partOf = (data: Data | undefined) => (data === undefined ? undefined : take(data));
  return {
    ...read,
    data: partOf(read.data),
    refetch: async (options) => ({ data: partOf((await read.refetch(options)).data) }),
  };
};

/**
 * What keeps a read from its data: an error, also while it only waits for a signal; null when nothing does. A
 * screen is drawn anew for each field that it looks at, so the fetching itself counts only while nothing is there.
 */
export const readProblem = (read: ReadState): Error | null =>
  read.isPending && read.fetchStatus === 'paused' ? noSignal() : read.error;

export const noSignal = (): Error => failure(0, 'mobile.errors.unreachable');
