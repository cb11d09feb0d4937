import type { WriteLabel } from './item';

const labels = new WeakMap<object, WriteLabel>();

/** Notes which write the error has refused, and gives the error. */
export function tellRefused(error: unknown, label: WriteLabel): unknown {
  if (typeof error === 'object' && error !== null) labels.set(error, label);
  return error;
}

/** What was refused, when the error came from a write that was made through the outbox. */
export const refusedWrite = (error: unknown): WriteLabel | undefined =>
  typeof error === 'object' && error !== null ? labels.get(error) : undefined;
