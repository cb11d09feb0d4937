import { dataOf, supabase } from '../backend';
import { keyedError } from '../keyed-error';
import { isOffline } from '../outbox';

type Deletable = 'chat_channels' | 'job_adhoc_items' | 'job_notes';

/** The row, and whose it must be. */
type Wanted = { id: string; business_id?: string };

/** Deletes a row that members may delete by themselves; fails when this one may not. */
export async function deleteRow(table: Deletable, row: Wanted): Promise<void> {
  const { data, error } = await supabase.from(table).delete().match(row).select('id');
  if (error && !isOffline(error)) throw error;
  // A refusal touches no row and says nothing; without an answer it may be done.
  if (data?.length || (await isGone(table, row))) return;
  throw error ?? keyedError('mobile.queueStatus.notAllowed', 'Not allowed');
}

async function isGone(table: Deletable, row: Wanted): Promise<boolean> {
  const data = await supabase.from(table).select('id').match(row).then(dataOf);
  return data.length === 0;
}
