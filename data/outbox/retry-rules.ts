import { translateNow } from '@/i18n';
import { ApiError, errorCode, FileGone, NO_ANSWER } from '../api-error';
import { isWaiting, type OutboxItem, type OutboxStatus } from './item';
import { ChangeIgnored, NothingMatched } from './operation-errors';

/** After a failure for want of an answer or of a valid session. */
export const SHORT_WAIT = 15_000;
const LONGEST_WAIT = 300_000;
const ATTEMPTS_BEFORE_REVIEW = 5;

const backOff = (attempts: number): number => Math.min(5000 * attempts ** 2, LONGEST_WAIT);

/** What becomes of an item whose attempt number `attempts` failed; the wait is in milliseconds. */
export function afterFailure(error: unknown, attempts: number): { status: OutboxStatus; wait: number } {
  if (isOffline(error)) return { status: 'queued', wait: SHORT_WAIT };
  if (error instanceof ApiError) {
    if (needsNewSession(error)) return { status: 'queued', wait: SHORT_WAIT };
    if (error.status === 403) return { status: 'not-allowed', wait: 0 };
    if (error.status === 409) return { status: 'superseded', wait: 0 };
    if (!isPassing(error.status)) return { status: 'rejected', wait: 0 };
  }
  if (errorCode(error) === '42501' || error instanceof ChangeIgnored)
    return { status: 'not-allowed', wait: 0 };
  if (error instanceof NothingMatched) return { status: 'needs-review', wait: 0 };
  if (error instanceof FileGone) return { status: 'rejected', wait: 0 };
  if (attempts >= ATTEMPTS_BEFORE_REVIEW) return { status: 'needs-review', wait: 0 };
  return { status: 'queued', wait: backOff(attempts) };
}

/** Whether the failure means that no answer came: no network, a time-out or an aborted request. */
export function isOffline(error: unknown): boolean {
  if (error instanceof ApiError) return error.status === 0;
  if (error instanceof TypeError) return true;
  if (typeof error !== 'object' || error === null) return false;
  if (errorCode(error) === NO_ANSWER) return true;
  if (error instanceof Error) return error.name === 'AbortError' || LOST_CONNECTION.test(error.message);
  return !errorCode(error) && 'message' in error && LOST_CONNECTION.test(String(error.message));
}

const LOST_CONNECTION = /network|fetch|timed out|connection|abort/i;

/**
 * Whether nobody has decided about a write yet: no answer came, or one of a service that is down or busy. It may have
 * been done all the same, and may be sent later.
 */
export const isUnanswered = (error: unknown): error is Error =>
  isOffline(error) || isPassing(statusOf(error));

/** Besides a service that is down: a line too slow for it, and more requests than it takes at a time. */
const isPassing = (status: number): boolean => status >= 500 || status === 408 || status === 429;

/** Whether the service itself has told that it could not do it, and no gateway that may have given up too early. */
export const hasFailed = (error: unknown): boolean =>
  !isOffline(error) && statusOf(error) !== 502 && statusOf(error) !== 504;

const statusOf = (error: unknown): number =>
  typeof error === 'object' && error !== null && 'status' in error ? Number(error.status) : 0;

/** Whether the service no longer takes the access token, so that the session has to be renewed. */
export const isLapsedSession = (error: unknown): boolean =>
  error instanceof ApiError ? error.status === 401 : ['PGRST301', 'PGRST303'].includes(errorCode(error));

/** Whether the write only has to wait for a renewed session, or until the member has signed in again. */
export const needsNewSession = (error: unknown): boolean =>
  isLapsedSession(error) || (error instanceof ApiError && error.messageKey === 'mobile.errors.needsCode');

/** An item as a fresh start of the app finds it: what may have been sent already waits for the member. */
export function afterRestart(item: OutboxItem): OutboxItem {
  if (isWaiting(item) && !item.ownerUserId) {
    return { ...item, status: 'needs-review', error: translateNow('mobile.queue.ownerUnknown') };
  }
  if (item.status === 'sending') {
    return { ...item, status: 'needs-review', error: translateNow('mobile.queue.interrupted') };
  }
  return item;
}

/** How long the item still has to wait. More than any wait means that the phone's clock has been set back. */
export function remainingWait({ nextAttemptAt }: Pick<OutboxItem, 'nextAttemptAt'>, now: number): number {
  const wait = nextAttemptAt - now;
  return wait > LONGEST_WAIT ? 0 : Math.max(wait, 0);
}
