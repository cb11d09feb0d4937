import { useQuery } from '@tanstack/react-query';
import { apiGet } from '@/data/api';
import { supabase } from '@/data/backend';
import { inGroups, readAll } from '@/data/reading/read-all';
import { useSession } from '@/data/session';
import { EVERY_STAGE, findJobs } from '@/features/jobs/find-jobs';
import { type JobListItem, toListItem } from '@/features/jobs/job-list';
import type { WorkflowStageMap } from '@/features/jobs/stages/workflow-stages';
import { addDays, MINUTE_MS, notStartedStageKeys } from '@/rules';
import { dayStart, type MapPin } from '@/ui';

export interface DispatchJob extends JobListItem {
  assigneeNames: string[];
}

export interface DispatchBoard {
  jobs: DispatchJob[];
  /** The jobs on which somebody's time runs. */
  underWay: string[];
}

/** The work of the whole business on the device's day. */
export function useDispatch(today: string) {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['dispatch', businessId, today],
    queryFn: () => fetchBoard(businessId ?? '', today),
    enabled: Boolean(businessId),
    staleTime: 15_000,
  });
}

const EVERYBODYS = { mineOnly: false, teamMemberId: null, search: '', stage: EVERY_STAGE };

async function fetchBoard(businessId: string, day: string): Promise<DispatchBoard> {
  const [from, to] = [day, addDays(day, 1)].map((midnight) => dayStart(midnight)?.toISOString() ?? '');
  const [rows, open] = await Promise.all([
    readAll(() =>
      findJobs(businessId, EVERYBODYS, 'soonest').gte('scheduled_start', from).lt('scheduled_start', to),
    ),
    readAll(() =>
      supabase
        .from('time_entries')
        .select('job_id')
        .eq('business_id', businessId)
        .is('clock_out', null)
        .not('job_id', 'is', null)
        .order('id'),
    ),
  ]);
  const jobs = rows.map(toListItem);
  // Without the names nobody would seem to be on any job, and one tap would take them off it.
  const people = await inGroups(
    jobs.flatMap((job) => job.assignedTeamMemberIds),
    (ids) => readAll(() => supabase.from('team_members').select('id, full_name').in('id', ids).order('id')),
  );
  const names = new Map(people.map((member) => [member.id, member.full_name]));
  return {
    jobs: jobs.map((job) => ({
      ...job,
      assigneeNames: job.assignedTeamMemberIds.flatMap((id) => names.get(id) ?? []),
    })),
    underWay: open.flatMap((entry) => entry.job_id ?? []),
  };
}

/** Those that should have begun a minute ago or earlier, and that nobody has touched. */
export function lateJobs(
  { jobs, underWay }: DispatchBoard,
  stages: WorkflowStageMap,
  now: number,
): DispatchJob[] {
  const notStarted = new Set([...stages.values()].flatMap(notStartedStageKeys));
  return jobs.filter(
    ({ id, scheduledStart, workflowStageKey }) =>
      now - Date.parse(scheduledStart ?? '') >= MINUTE_MS &&
      notStarted.has(workflowStageKey) &&
      !underWay.includes(id),
  );
}

export interface DispatchMap {
  jobs: MapPin[];
  people: MapPin[];
  sites?: (MapPin & { kind: string })[];
  canSeePeople: boolean;
}

export function useDispatchMap() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['dispatch-map', businessId],
    queryFn: () => apiGet<DispatchMap>('/api/mobile/dispatch-map'),
    enabled: Boolean(businessId),
    staleTime: MINUTE_MS,
  });
}
