import { type KeyedMessage, type MessageKey, message, translateNow } from '@/i18n';

/** What the caller gets instead of an answer. A message with a key is shown in the member's language. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly reason: KeyedMessage | string,
    readonly code?: string,
  ) {
    super(typeof reason === 'string' ? reason : translateNow(reason.key, reason.values));
  }

  toResponse(): Response {
    const { key, values } = typeof this.reason === 'string' ? {} : this.reason;
    return Response.json(
      { error: this.message, code: this.code, key, keyValues: values },
      { status: this.status },
    );
  }
}

export function badRequest(key: MessageKey): Refusal {
  return new Refusal(400, message(key));
}
