import type { MessageKey } from './dictionary';

export type MessageValues = Readonly<Record<string, string | number>>;

/** A message still to be rendered: it becomes words when it is shown, in the reader's language. */
export interface KeyedMessage {
  key: MessageKey;
  values?: MessageValues;
}

export function message(key: MessageKey, values?: MessageValues): KeyedMessage {
  return values ? { key, values } : { key };
}

export function isKeyedMessage(value: unknown): value is KeyedMessage {
  return typeof value === 'object' && value !== null && 'key' in value && typeof value.key === 'string';
}
