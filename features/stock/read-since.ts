import type { UseMutationResult, UseQueryResult } from '@tanstack/react-query';

/**
 * Whether a read tells what the last write has done. Nobody can look for stock that was put in or moved: after a
 * lost answer only the figure says whether it was.
 */
export const isReadSince = (
  { fetchStatus, isError, dataUpdatedAt }: Pick<UseQueryResult, 'fetchStatus' | 'isError' | 'dataUpdatedAt'>,
  { submittedAt }: Pick<UseMutationResult, 'submittedAt'>,
): boolean => fetchStatus === 'idle' && !isError && dataUpdatedAt > submittedAt;
