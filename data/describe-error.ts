import { translateNow } from '@/i18n';
import { isRecord } from './is-record';
import type { KeyedError } from './keyed-error';

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';

/** The words to show for whatever was thrown or reported. */
export function describeError(failure?: unknown): string {
  if (failure instanceof Error) {
    const { messageKey, messageValues }: Partial<KeyedError> = failure;
    return messageKey ? translateNow(messageKey, messageValues) : failure.message;
  }
  if (isRecord(failure) && isText(failure.message)) {
    return isText(failure.hint) ? `${failure.message} (${failure.hint})` : failure.message;
  }
  return isText(failure) ? failure : translateNow('mobile.errors.somethingWentWrong');
}
