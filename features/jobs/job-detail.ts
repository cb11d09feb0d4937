import { useMutation, useQuery } from '@tanstack/react-query';
import { apiDelete, apiPatch, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, supabase } from '@/data/backend';
import { inGroups } from '@/data/reading/read-all';
import { readRecord } from '@/data/reading/use-record';
import { useWrite } from '@/data/sending/use-write';
import { type PropertyAddress, readAddress } from '@/features/sales/property-address';
import { translateNow } from '@/i18n';

/** One job as its page shows it. */
export interface JobDetail {
  id: string;
  number: number | null;
  title: string;
  description: string | null;
  tradeConfigId: string | null;
  workflowStageKey: string;
  scheduledStart: string | null;
  scheduledEnd: string | null;
  isArrivalWindow: boolean;
  propertyId: string | null;
  customer: { id: string; fullName: string; phone: string | null; email: string | null } | null;
  property: { label: string | null; address: PropertyAddress | null } | null;
  /** Fewer than the ids when a member has left the team. */
  assignedNames: string[];
  assignedIds: string[];
}

export const jobKey = (jobId: string) => ['job', jobId] as const;

/** The job; null when there is none with this id, or no longer. */
export function useJobDetail(jobId: string) {
  return useQuery({
    queryKey: jobKey(jobId),
    queryFn: () => fetchJobDetail(jobId),
    enabled: jobId !== '',
  });
}

const JOB_DETAIL_COLUMNS =
  'id, number, title, description, trade_config_id, workflow_stage_key, scheduled_start, scheduled_end, is_arrival_window, property_id, assigned_team_member_ids, customers(id, full_name, phone, email), properties(label, address)';

export const fetchJobDetail = (jobId: string): Promise<JobDetail | null> =>
  readRecord(jobId, async () => (await fetchJobDetails([jobId])).get(jobId) ?? null);

/** Those of the jobs that are still there, by their ids. */
export async function fetchJobDetails(jobIds: string[]): Promise<Map<string, JobDetail>> {
  const jobs = await readJobs(jobIds).then(dataOf);
  const names = await namesOf(jobs.flatMap((job) => job.assigned_team_member_ids ?? []));
  return new Map(jobs.map((job) => [job.id, toJobDetail(job, names)]));
}

const readJobs = (jobIds: string[]) => supabase.from('jobs').select(JOB_DETAIL_COLUMNS).in('id', jobIds);

type JobRow = NonNullable<Awaited<ReturnType<typeof readJobs>>['data']>[number];

function toJobDetail(job: JobRow, names: ReadonlyMap<string, string>): JobDetail {
  const { customers: customer, properties: property } = job;
  const assignedIds = job.assigned_team_member_ids ?? [];
  return {
    id: job.id,
    number: job.number,
    title: job.title,
    description: job.description,
    tradeConfigId: job.trade_config_id,
    workflowStageKey: job.workflow_stage_key,
    scheduledStart: job.scheduled_start,
    scheduledEnd: job.scheduled_end,
    isArrivalWindow: job.is_arrival_window ?? false,
    propertyId: job.property_id,
    customer: customer && {
      id: customer.id,
      fullName: customer.full_name ?? translateNow('reports.unknownCustomer'),
      phone: customer.phone,
      email: customer.email,
    },
    property: property && { label: property.label, address: readAddress(property.address) },
    assignedNames: assignedIds.flatMap((id) => names.get(id) ?? []),
    assignedIds,
  };
}

/** A job opens without its people's names when they can't be read. */
async function namesOf(memberIds: string[]): Promise<Map<string, string>> {
  const members = await inGroups(memberIds, async (ids) => {
    const { data } = await supabase.from('team_members').select('id, full_name').in('id', ids);
    return data ?? [];
  });
  return new Map(members.map((member) => [member.id, member.full_name]));
}

/** The edit form, always sent whole: what it leaves out is cleared. */
export interface JobForm {
  title: string;
  description?: string;
  /** Wall times in the business's zone, written "YYYY-MM-DDTHH:MM". */
  scheduledStartLocal: string | null;
  scheduledEndLocal: string | null;
  isArrivalWindow: boolean;
  propertyId: string | null;
  assignedTeamMemberIds: string[];
}

export const useUpdateJob = (jobId: string) =>
  useWrite({
    changes: 'job',
    id: jobId,
    place: `job:${jobId}`,
    write: (form: JobForm) => apiPatch<{ warning?: string }>(`/api/mobile/jobs/${pathId(jobId)}`, form),
  });

/** Asks the service to e-mail the customer. */
export function useSendJobMessage(jobId: string) {
  return useMutation({
    mutationFn: (kind: 'reminder' | 'review') =>
      apiPost(`/api/mobile/jobs/${pathId(jobId)}/notify`, { kind }),
  });
}

export const useDeleteJob = (jobId: string) =>
  useWrite({
    changes: 'job',
    id: jobId,
    isEnd: true,
    write: () => apiDelete<{ title?: string } | null>(`/api/mobile/jobs/${pathId(jobId)}`),
  });
