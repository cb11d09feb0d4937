import type { UseQueryResult } from '@tanstack/react-query';
import { translateNow } from '@/i18n';
import { ApiError } from './api';

export type ReadState = Pick<UseQueryResult, 'isPending' | 'fetchStatus' | 'error'>;

/** What keeps a read from its data: an error, also while it only waits for a signal; null when nothing does. */
export function readProblem({ isPending, fetchStatus, error }: ReadState): Error | null {
  if (!isPending || fetchStatus !== 'paused') return error;
  const messageKey = 'mobile.errors.unreachable';
  return new ApiError(0, translateNow(messageKey), { messageKey });
}
