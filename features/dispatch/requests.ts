import { useQuery } from '@tanstack/react-query';
import { apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, supabase } from '@/data/backend';
import { inGroups, readAll } from '@/data/reading/read-all';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import type { LocalDateTime } from '@/features/jobs/booking/local-date-time';
import { fetchWorkflowStages, hasEnded } from '@/features/jobs/stages/workflow-stages';
import { readLines } from '@/features/sales/lines/stored-lines';
import { translateNow } from '@/i18n';
import { storedEstimateTotals, toMs } from '@/rules';

/** Work that waits for somebody to act on it. */
export interface RequestItem {
  /** That of the job, the fault report, the estimate or the customer. */
  id: string;
  kind: 'booking' | 'quote' | 'issue' | 'estimate' | 'lead';
  title: string;
  detail?: string | null;
  /** Who asked, signed or referred. */
  who?: string | null;
  createdAt: string;
  jobId?: string;
  customerId?: string;
  totalCents?: number;
}

const MOST_OF_A_KIND = 50;

/** The newest requests of every kind, the newest first. */
export function useRequests() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['requests', businessId],
    queryFn: () => fetchRequests(businessId ?? ''),
    enabled: Boolean(businessId),
    staleTime: 30_000,
  });
}

async function fetchRequests(businessId: string): Promise<RequestItem[]> {
  const kinds = await Promise.all([
    fetchBookings(businessId),
    fetchIssues(businessId),
    fetchEstimates(businessId),
    fetchLeads(businessId),
  ]);
  return newestFirst(kinds.flat());
}

const newestFirst = (items: RequestItem[]) => items.sort((a, b) => toMs(b.createdAt) - toMs(a.createdAt));

const BOOKINGS_AT_A_TIME = 200;

/** What customers have asked for, and nobody is on yet. Work that is over without anybody asks for nobody. */
async function fetchBookings(businessId: string): Promise<RequestItem[]> {
  const stages = await fetchWorkflowStages(businessId);
  const read = (from: number) =>
    supabase
      .from('jobs')
      .select(
        'id, title, description, source, created_at, trade_config_id, workflow_stage_key, customers(full_name)',
      )
      .eq('business_id', businessId)
      .in('source', ['booking', 'quote'])
      .filter('assigned_team_member_ids', 'eq', '{}')
      .order('created_at', { ascending: false })
      .order('id')
      .range(from, from + BOOKINGS_AT_A_TIME - 1);

  const items: RequestItem[] = [];
  for (let from = 0; ; from += BOOKINGS_AT_A_TIME) {
    const data = await read(from).then(dataOf);
    const open = data.filter((job) => !hasEnded(stages, job.trade_config_id, job.workflow_stage_key));
    items.push(
      ...open.map(
        (job): RequestItem => ({
          id: job.id,
          kind: job.source === 'quote' ? 'quote' : 'booking',
          title: job.title,
          detail: job.description,
          who: job.customers?.full_name,
          createdAt: job.created_at,
          jobId: job.id,
        }),
      ),
    );
    if (items.length >= MOST_OF_A_KIND || data.length < BOOKINGS_AT_A_TIME) {
      return items.slice(0, MOST_OF_A_KIND);
    }
  }
}

async function fetchIssues(businessId: string): Promise<RequestItem[]> {
  const data = await supabase
    .from('equipment_issue_reports')
    .select('id, description, reporter_name, created_at, customer_equipment(name)')
    .eq('business_id', businessId)
    .is('job_id', null)
    .order('created_at', { ascending: false })
    .limit(MOST_OF_A_KIND)
    .then(dataOf);
  return data.map((report) => ({
    id: report.id,
    kind: 'issue',
    title: report.customer_equipment
      ? translateNow('mobile.requests.problemWith', { name: report.customer_equipment.name })
      : translateNow('mobile.requests.equipmentProblem'),
    detail: report.description,
    who: report.reporter_name,
    createdAt: report.created_at,
  }));
}

/** Read apart: approved by phone and invoiced at once, unsigned ones stay for ever and would crowd out the signed. */
async function fetchEstimates(businessId: string): Promise<RequestItem[]> {
  const approved = () =>
    supabase
      .from('estimates')
      .select(
        'id, line_items, discount, tax_rate, tax_treatment, signed_by_name, signed_at, created_at, customers(full_name)',
      )
      .eq('business_id', businessId)
      .eq('status', 'approved')
      .is('job_id', null)
      .limit(MOST_OF_A_KIND);
  const answers = await Promise.all([
    approved().not('signed_at', 'is', null).order('signed_at', { ascending: false }),
    approved().is('signed_at', null).order('created_at', { ascending: false }),
  ]);
  const estimates = answers.flatMap(dataOf);
  const items = estimates.map(
    (estimate): RequestItem => ({
      id: estimate.id,
      kind: 'estimate',
      title: estimate.customers?.full_name ?? translateNow('mobile.requests.approvedEstimate'),
      who:
        estimate.signed_by_name &&
        translateNow('mobile.requests.signedBy', { name: estimate.signed_by_name }),
      createdAt: estimate.signed_at ?? estimate.created_at,
      totalCents: storedEstimateTotals({ ...estimate, line_items: readLines(estimate.line_items) })
        .totalCents,
    }),
  );
  return newestFirst(items).slice(0, MOST_OF_A_KIND);
}

/** Customers whom another one has sent, and who have had no job yet. */
async function fetchLeads(businessId: string): Promise<RequestItem[]> {
  const referred = await supabase
    .from('customers')
    .select('id, full_name, email, phone, notes, created_at, referred_by_customer_id')
    .eq('business_id', businessId)
    .not('referred_by_customer_id', 'is', null)
    .is('deleted_at', null)
    .order('created_at', { ascending: false })
    .limit(MOST_OF_A_KIND)
    .then(dataOf);

  const [jobs, referrers] = await Promise.all([
    inGroups(
      referred.map(({ id }) => id),
      (ids) => readAll(() => supabase.from('jobs').select('customer_id').in('customer_id', ids).order('id')),
    ),
    inGroups(
      referred.flatMap((customer) => customer.referred_by_customer_id ?? []),
      (ids) => readAll(() => supabase.from('customers').select('id, full_name').in('id', ids).order('id')),
    ),
  ]);
  const served = new Set(jobs.map((job) => job.customer_id));
  const names = new Map(referrers.map(({ id, full_name }) => [id, full_name]));
  return referred
    .filter(({ id }) => !served.has(id))
    .map((customer) => {
      const referrer = names.get(customer.referred_by_customer_id ?? '');
      const contact = [customer.phone, customer.email].filter(Boolean).join(' · ');
      return {
        id: customer.id,
        kind: 'lead',
        title: customer.full_name ?? translateNow('reports.unknownCustomer'),
        detail: [customer.notes, contact].filter(Boolean).join('\n'),
        who: referrer
          ? translateNow('mobile.requests.referredBy', { name: referrer })
          : translateNow('mobile.requests.referredByCustomer'),
        createdAt: customer.created_at,
        customerId: customer.id,
      };
    });
}

/** When a new job is to be done, and by whom. */
export interface JobPlan {
  /** By the business's clocks; absent while it is not planned. */
  scheduledStartLocal?: LocalDateTime;
  assignedTeamMemberIds: string[];
}

interface Converted {
  jobId: string;
  /** Somebody else had made the job before. */
  alreadyConverted: boolean;
}

/** The service makes one job of a request, however often it is asked. */
export const useConvertIssueReport = (id: string) =>
  useWrite({
    changes: 'job',
    write: (plan: JobPlan) => apiPost<Converted>(`/api/mobile/issue-reports/${pathId(id)}/convert`, plan),
  });

export const useConvertEstimate = (id: string) =>
  useWrite({
    changes: 'estimate-converted',
    id,
    write: (plan: JobPlan) =>
      apiPost<Converted>(`/api/mobile/estimates/${pathId(id)}/convert`, { target: 'job', ...plan }),
  });
