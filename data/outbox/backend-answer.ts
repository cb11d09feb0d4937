import type { PostgrestSingleResponse } from '@supabase/supabase-js';

type Answer = Pick<PostgrestSingleResponse<unknown>, 'error' | 'status'>;

/** The data of a backend answer; a failure is thrown as the backend client gives it. */
export function dataOf<Data>(answer: PostgrestSingleResponse<Data>): Data {
  if (answer.error) throw failureOf(answer);
  return answer.data;
}

/** A duplicate key means that an earlier attempt of the same write has made the row. */
export function checkInserted(answer: Answer): void {
  if (answer.error && answer.error.code !== '23505') throw failureOf(answer);
}

/** The status tells a write that is refused from a service that is down. */
const failureOf = ({ error, status }: Answer) => error && Object.assign(error, { status });

export function errorCode(error: unknown): string {
  return typeof error === 'object' && error !== null && 'code' in error ? String(error.code ?? '') : '';
}
