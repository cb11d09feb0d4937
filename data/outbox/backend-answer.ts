import type { PostgrestSingleResponse } from '@supabase/supabase-js';

/** The data of a backend answer; a failure is thrown as the backend client gives it. */
export function dataOf<Data>({ data, error }: PostgrestSingleResponse<Data>): Data {
  if (error) throw error;
  return data;
}

/** A duplicate key means that an earlier attempt of the same write has made the row. */
export function checkInserted({ error }: PostgrestSingleResponse<null>): void {
  if (error && error.code !== '23505') throw error;
}
