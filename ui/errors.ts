import { type MessageKey, type MessageValues, translateNow } from '@/i18n';

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/** The words to show for whatever was thrown or reported. */
export function describeError(failure?: unknown): string {
  if (failure instanceof Error) {
    const { messageKey, messageValues } = failure as Error & {
      messageKey?: unknown;
      messageValues?: unknown;
    };
    if (typeof messageKey !== 'string') return failure.message;
    const values = isRecord(messageValues) ? (messageValues as MessageValues) : undefined;
    return translateNow(messageKey as MessageKey, values);
  }
  if (isRecord(failure) && isText(failure.message)) {
    return isText(failure.hint) ? `${failure.message} (${failure.hint})` : failure.message;
  }
  return isText(failure) ? failure : translateNow('mobile.errors.somethingWentWrong');
}
