import { supabase } from '@/data/backend';
import { containing } from '@/data/reading/search-text';
import { startOfToday } from '@/ui';

const JOB_LIST_COLUMNS =
  'id, number, title, trade_config_id, workflow_stage_key, scheduled_start, scheduled_end, assigned_team_member_ids, customers(full_name), properties(label, address)';

export interface JobScope {
  mineOnly: boolean;
  /** Whose jobs are "mine": absent while that isn't known yet, null for a user without a place in the team. */
  teamMemberId: string | null | undefined;
}

export const EVERY_STAGE = 'all';

export interface JobFilter extends JobScope {
  search: string;
  /** A stage's key, or `EVERY_STAGE`. */
  stage: string;
}

/** An id that no row has. */
const NOBODYS_JOB = '00000000-0000-0000-0000-000000000000';

/**
 * The rows of a list of jobs, still without their range. "soonest" begins with today's jobs; "past" has those
 * that it leaves out, the latest first.
 */
export function findJobs(businessId: string, filter: JobFilter, order: string) {
  const { mineOnly, teamMemberId, search, stage } = filter;
  let jobs = supabase.from('jobs').select(JOB_LIST_COLUMNS).eq('business_id', businessId);
  if (mineOnly && teamMemberId) jobs = jobs.contains('assigned_team_member_ids', [teamMemberId]);
  if (mineOnly && !teamMemberId) jobs = jobs.eq('id', NOBODYS_JOB);
  if (stage !== EVERY_STAGE) jobs = jobs.eq('workflow_stage_key', stage);
  const text = search.trim();
  if (text !== '') jobs = jobs.or([containing(text, 'title'), ...numbered(text)].join(','));

  // Work of several days counts until it ends.
  const today = `"${startOfToday()}"`;
  if (order === 'soonest') {
    jobs = jobs.or(`scheduled_start.gte.${today},scheduled_end.gte.${today},scheduled_start.is.null`);
  }
  if (order === 'past') {
    jobs = jobs.lt('scheduled_start', startOfToday()).or(`scheduled_end.lt.${today},scheduled_end.is.null`);
  }
  if (order === 'title') jobs = jobs.order('title');
  else if (order === 'recent') jobs = jobs.order('created_at', { ascending: false });
  else jobs = jobs.order('scheduled_start', { ascending: order === 'soonest', nullsFirst: false });
  // Rows that tie would otherwise change places between two pages.
  return jobs.order('id');
}

export type JobListRow = NonNullable<Awaited<ReturnType<typeof findJobs>>['data']>[number];

const LARGEST_NUMBER = 2_147_483_647;

/** The condition for a text that is a job's number; none for one that the column couldn't hold. */
function numbered(text: string): string[] {
  const number = Number(text);
  return Number.isInteger(number) && number > 0 && number <= LARGEST_NUMBER ? [`number.eq.${number}`] : [];
}
