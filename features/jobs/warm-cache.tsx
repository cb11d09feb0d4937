import { type QueryClient, type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useBusinessClock } from '@/data/business-settings';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { useSession } from '@/data/session';
import { useMay } from '@/data/use-may';
import { watchAppState } from '@/platform/app-state';
import { MINUTE_MS } from '@/rules';
import { fetchChecklistsOfJobs, jobChecklistsKey } from './forms/checklists';
import { fetchSafetyFormsOfJobs, jobSafetyFormsKey } from './forms/safety-forms';
import { fetchJobDetails, jobKey } from './job-detail';
import { mySchedule, useMySchedule } from './my-schedule';
import { fetchNotesOfJobs, jobNotesKey } from './notes/job-notes';

const MOST_JOBS = 20;
const FRESH = 5 * MINUTE_MS;

/** Fetches the member's jobs of today ahead, so that their pages open in a cellar without a signal. */
export function WarmCache() {
  // Many forms open only once the business's clocks are known.
  useBusinessClock();
  return useMay('jobs:read') && <TodaysWork />;
}

export function TodaysWork() {
  const client = useQueryClient();
  const businessId = useSession().membership?.businessId;
  const teamMemberId = useMyTeamMemberId();
  // It changes as the office plans: a job that comes in during the day is fetched, too.
  const { data: schedule } = useMySchedule();

  useEffect(() => {
    if (!businessId || !teamMemberId || !schedule) return;
    const warm = () => void warmTodaysWork(client, businessId, teamMemberId);
    warm();
    return watchAppState((active) => active && warm());
  }, [client, businessId, teamMemberId, schedule]);

  return null;
}

/** What a job's page needs, read for many jobs at once: each page finds its part where it looks for it. */
interface PartOfPage {
  keyOf: (jobId: string) => QueryKey;
  read: (jobIds: string[]) => Promise<ReadonlyMap<string, unknown>>;
}

const PARTS: PartOfPage[] = [
  { keyOf: jobKey, read: fetchJobDetails },
  { keyOf: jobNotesKey, read: fetchNotesOfJobs },
  { keyOf: jobChecklistsKey, read: fetchChecklistsOfJobs },
  { keyOf: jobSafetyFormsKey, read: fetchSafetyFormsOfJobs },
];

/** Never fails: what couldn't be fetched is read when its page opens. */
export async function warmTodaysWork(client: QueryClient, businessId: string, teamMemberId: string) {
  const jobIds = await todaysJobIds(client, businessId, teamMemberId).catch(() => []);
  await Promise.all(PARTS.map((part) => fetchAhead(client, part, jobIds).catch(() => undefined)));
}

async function fetchAhead(client: QueryClient, { keyOf, read }: PartOfPage, jobIds: string[]) {
  const begun = Date.now();
  const readAt = (jobId: string) => client.getQueryState(keyOf(jobId))?.dataUpdatedAt ?? 0;
  const wanted = jobIds.filter((jobId) => readAt(jobId) < begun - FRESH);
  if (wanted.length === 0) return;
  for (const [jobId, data] of await read(wanted)) {
    // An open page may have read it since, or shows what the member has just done.
    if (readAt(jobId) < begun) client.setQueryData(keyOf(jobId), data);
  }
}

/** Today's jobs from the member's schedule, which is on the phone then too. */
async function todaysJobIds(
  client: QueryClient,
  businessId: string,
  teamMemberId: string,
): Promise<string[]> {
  const jobs = await client.fetchQuery({ ...mySchedule(businessId, teamMemberId), staleTime: FRESH });
  const tomorrow = new Date().setHours(24, 0, 0, 0);
  return jobs
    .filter((job) => Date.parse(job.scheduledStart ?? '') < tomorrow)
    .slice(0, MOST_JOBS)
    .map((job) => job.id);
}
