import { errorCode } from '../api-error';
import { dataOf, supabase } from '../backend';

/** Whether a row was refused since its job is gone: the backend itself only says that it may not be added. */
export async function isForGoneJob(refusal: unknown, jobId: string, signal: AbortSignal): Promise<boolean> {
  if (!['23503', '42501'].includes(errorCode(refusal))) return false;
  const job = supabase.from('jobs').select('id').eq('id', jobId);
  return dataOf(await job.abortSignal(signal).maybeSingle()) === null;
}
