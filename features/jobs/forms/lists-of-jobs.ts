import { idsOf, supabase } from '@/data/backend';
import { groupBy } from '@/rules';

/** For each of the jobs what is on it, also when that is nothing. */
export function perJob<Row extends { job_id: string }, List>(
  jobIds: string[],
  rows: Row[],
  toList: (row: Row) => List,
): Map<string, List[]> {
  const ofJob = groupBy(rows, (row) => row.job_id);
  return new Map(jobIds.map((jobId) => [jobId, (ofJob.get(jobId) ?? []).map(toList)]));
}

/** The ids of the job's lists with this name. */
export async function findNamed(
  table: 'job_checklists' | 'job_safety_forms',
  jobId: string,
  name: string,
): Promise<string[]> {
  return supabase.from(table).select('id').match({ job_id: jobId, name }).then(idsOf);
}
