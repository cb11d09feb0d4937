import type { MessageKey, MessageValues } from '@/i18n';

export interface KeyedError extends Error {
  messageKey: MessageKey;
  messageValues?: MessageValues;
}

/** An error that is shown in the business's language; its own message is the English for the log. */
export function keyedError(
  messageKey: MessageKey,
  fallback: string,
  messageValues?: MessageValues,
): KeyedError {
  return Object.assign(new Error(fallback), { messageKey, messageValues });
}
