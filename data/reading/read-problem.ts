import type { QueryObserverResult, RefetchOptions } from '@tanstack/react-query';
import { failure } from '../api-error';

export type ReadState = Pick<QueryObserverResult, 'isPending' | 'fetchStatus' | 'error'>;

/** A read as `useQuery` gives it. Its data is null when the business has no such record, or no longer. */
export type Read<Data> = ReadState &
  Pick<QueryObserverResult, 'isError' | 'isFetchedAfterMount'> & {
    data: Data | undefined;
    refetch: (options?: RefetchOptions) => Promise<unknown>;
  };

/**
 * What keeps a read from its data: an error, also while it only waits for a signal; null when nothing does. A
 * screen is drawn anew for each field that it looks at, so the fetching itself counts only while nothing is there.
 */
export const readProblem = (read: ReadState): Error | null =>
  read.isPending && read.fetchStatus === 'paused' ? noSignal() : read.error;

export const noSignal = (): Error => failure(0, 'mobile.errors.unreachable');
