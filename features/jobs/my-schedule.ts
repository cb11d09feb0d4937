import { useQuery } from '@tanstack/react-query';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { readAll } from '@/data/reading/read-all';
import { useSession } from '@/data/session';
import { addDays, addMonths } from '@/rules';
import { dayKey, dayStart, useReadEachDay } from '@/ui';
import { EVERY_STAGE, findJobs } from './find-jobs';
import { type JobListItem, toListItem } from './job-list';

/** No date stands in the key, so that yesterday's copy serves where there is no signal. */
export const mySchedule = (businessId: string | undefined, teamMemberId: string | null | undefined) => ({
  queryKey: ['jobs', businessId, true, teamMemberId, 'schedule'] as const,
  queryFn: () => fetchSchedule(businessId ?? '', teamMemberId ?? null),
});

/** The member's jobs of the next seven days and of the rest of the month, and those begun earlier that still run. */
export function useMySchedule() {
  const businessId = useSession().membership?.businessId;
  const teamMemberId = useMyTeamMemberId();
  const jobs = useQuery({
    ...mySchedule(businessId, teamMemberId),
    enabled: Boolean(businessId) && teamMemberId !== undefined,
  });
  useReadEachDay(jobs);
  return jobs;
}

async function fetchSchedule(businessId: string, teamMemberId: string | null): Promise<JobListItem[]> {
  if (!teamMemberId) return [];
  const today = dayKey(new Date());
  const [, later] = [addDays(today, 7), addMonths(today, 1)].sort();
  const end = dayStart(later)?.toISOString() ?? '';
  const mine = { mineOnly: true, teamMemberId, search: '', stage: EVERY_STAGE };
  const rows = await readAll(() => findJobs(businessId, mine, 'soonest').lt('scheduled_start', end));
  return rows.map(toListItem);
}
