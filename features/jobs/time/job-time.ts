import { useQuery } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { readAll } from '@/data/reading/read-all';
import { translateNow } from '@/i18n';
import { MINUTE_MS, roundHalfUp } from '@/rules';

/** A stretch of time that somebody spent on the job. */
export interface JobTimeEntry {
  id: string;
  memberName: string;
  entryType: string;
  clockIn: string;
  /** Null while it runs. */
  clockOut: string | null;
  /** Whether it has become a line of the job's work. */
  billed: boolean;
}

/** The newest first. */
export const useJobTimeEntries = (jobId: string) =>
  useQuery({
    queryKey: ['job-time', jobId],
    queryFn: () => fetchJobTimeEntries(jobId),
    enabled: jobId !== '',
  });

async function fetchJobTimeEntries(jobId: string): Promise<JobTimeEntry[]> {
  const entries = await readAll(() =>
    supabase
      .from('time_entries')
      .select('id, clock_in, clock_out, entry_type, billed_job_service_used_id, team_members(full_name)')
      .eq('job_id', jobId)
      .order('clock_in', { ascending: false })
      .order('id'),
  );
  return entries.map((entry) => ({
    id: entry.id,
    memberName: entry.team_members?.full_name ?? translateNow('mobile.jobTime.someone'),
    entryType: entry.entry_type ?? 'work',
    clockIn: entry.clock_in,
    clockOut: entry.clock_out,
    billed: entry.billed_job_service_used_id !== null,
  }));
}

/** In whole minutes; null while the entry runs. */
export function entryMinutes({ clockIn, clockOut }: JobTimeEntry): number | null {
  if (clockOut === null) return null;
  const minutes = (Date.parse(clockOut) - Date.parse(clockIn)) / MINUTE_MS;
  return minutes > 0 ? roundHalfUp(minutes) : 0;
}

/** The work that nobody has billed yet, in whole minutes. */
export const billableMinutes = (entries: readonly JobTimeEntry[]): number =>
  entries
    .filter(({ entryType, billed }) => entryType === 'work' && !billed)
    .reduce((sum, entry) => sum + (entryMinutes(entry) ?? 0), 0);
