import { type MessageKey, type MessageValues, translateNow } from '@/i18n';

interface ApiErrorOptions extends ErrorOptions {
  messageKey?: MessageKey;
  messageValues?: MessageValues;
}

/** Why the service did not do what it was asked for; status 0 when no answer came. */
export class ApiError extends Error {
  override name = 'ApiError';
  readonly messageKey?: MessageKey;
  readonly messageValues?: MessageValues;

  constructor(
    readonly status: number,
    message: string,
    { messageKey, messageValues, ...options }: ApiErrorOptions = {},
  ) {
    super(message, options);
    this.messageKey = messageKey;
    this.messageValues = messageValues;
  }
}

/** The code of a table's error when no answer came: the backend's client knows no other way to tell. */
export const NO_ANSWER = 'no-answer';

export function errorCode(error: unknown): string {
  return typeof error === 'object' && error !== null && 'code' in error ? String(error.code ?? '') : '';
}

/** A file that was to be sent is no longer on the phone. */
export class FileGone extends Error {
  readonly messageKey: MessageKey = 'mobile.queue.photoGone';

  constructor() {
    super('The file is no longer on this phone.');
  }
}

/** Whether the service may still be at it. */
export const hasTimedOut = (error: unknown): boolean =>
  error instanceof ApiError && error.messageKey === 'mobile.errors.timedOut';

export const failure = (status: number, messageKey: MessageKey, cause?: unknown) =>
  new ApiError(status, translateNow(messageKey), { messageKey, ...(cause ? { cause } : {}) });
