import { useQuery } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { readAll } from '@/data/reading/read-all';
import { containing } from '@/data/reading/search-text';
import { useSession } from '@/data/session';
import type { MessageKey } from '@/i18n';
import { invoiceTotals, storedEstimateTotals, toCents } from '@/rules';
import { usePagedQuery } from '@/ui';
import { readLines } from '../lines/stored-lines';

export type MoneyKind = 'invoice' | 'estimate';

/** An estimate or invoice as lists and reports show it. */
export interface MoneyDocument {
  id: string;
  kind: MoneyKind;
  /** Only invoices have one. */
  number: number | null;
  status: string;
  /** The key "reports.unknownCustomer" itself when there is none. */
  customerName: string;
  totalCents: number;
  /** What has been paid of an invoice, also of one that has become void. */
  paidCents: number;
  /** What is still owed on an invoice; null for an estimate. */
  outstandingCents: number | null;
  /** When an invoice is due or an estimate lapses. */
  dueAt: string | null;
  createdAt: string;
}

interface Option {
  value: string;
  label: MessageKey;
}

export const MONEY_SORTS = [
  { value: 'recent', label: 'mobile.reviews.sortNewest' },
  { value: 'oldest', label: 'mobile.reviews.sortOldest' },
  { value: 'highest', label: 'mobile.money.sortLargest' },
  { value: 'lowest', label: 'mobile.money.sortSmallest' },
] as const satisfies readonly Option[];

/** The statuses to filter invoices by. */
export const INVOICE_STATUSES: readonly Option[] = [
  { value: 'all', label: 'mobile.money.anyStatus' },
  { value: 'draft', label: 'invoices.status.draft' },
  { value: 'sent', label: 'invoices.status.sent' },
  { value: 'paid', label: 'invoices.status.paid' },
  { value: 'overdue', label: 'invoices.status.overdue' },
  { value: 'cancelled', label: 'purchaseOrders.status.cancelled' },
];

/** The statuses to filter estimates by. */
export const ESTIMATE_STATUSES: readonly Option[] = [
  { value: 'all', label: 'mobile.money.anyStatus' },
  { value: 'draft', label: 'estimates.statusLabels.draft' },
  { value: 'sent', label: 'estimates.statusLabels.sent' },
  { value: 'approved', label: 'estimates.statusLabels.approved' },
  { value: 'declined', label: 'estimates.statusLabels.declined' },
  { value: 'expired', label: 'estimates.statusLabels.expired' },
];

interface MoneyView {
  search: string;
  /** A value of the kind's list, "all" for any. */
  status: string;
  sort: string;
  /** Leaves out what is older, unless it still waits for money or an answer. */
  since?: string;
  /** Only those of the job. */
  jobId?: string;
}

/** The totals stand in no column of their own: so many documents at a time are put in order here. */
const SORTED_PAGE = 200;

/** The business's documents of a kind, page by page. */
export function useMoney(kind: MoneyKind, view: Partial<MoneyView> = {}) {
  const businessId = useSession().membership?.businessId;
  const { status = 'all', sort = 'recent' } = view;
  const search = view.search?.trim() ?? '';
  return usePagedQuery({
    queryKey: ['money', businessId, kind, search, status, sort],
    enabled: Boolean(businessId),
    pageSize: sort === 'highest' || sort === 'lowest' ? SORTED_PAGE : undefined,
    build: () => findDocuments(kind, businessId ?? '', { search, status, sort }),
    map: (documents) => byTotal(documents, sort),
  });
}

/**
 * Every document of a kind since that moment, and the older ones that still wait for money or an answer, the
 * newest first: for figures, which must be whole.
 */
export function useMoneySince(kind: MoneyKind, since: string, { enabled = true } = {}) {
  const businessId = useSession().membership?.businessId;
  const view = { search: '', status: 'all', sort: 'recent', since };
  return useQuery({
    queryKey: ['money-all', businessId, kind, since],
    queryFn: () => readAll(() => findDocuments(kind, businessId ?? '', view)),
    enabled: enabled && Boolean(businessId),
  });
}

/** What a job has been priced and billed with, the newest first; what has become void doesn't count. */
export function useJobDocuments(kind: MoneyKind, jobId: string, { enabled = true } = {}) {
  const businessId = useSession().membership?.businessId;
  const view = { search: '', status: 'all', sort: 'recent', jobId };
  return useQuery({
    queryKey: ['money-all', businessId, kind, 'job', jobId],
    queryFn: async () => {
      const documents = await readAll(() => findDocuments(kind, businessId ?? '', view));
      return documents.filter(({ status }) => status !== 'void');
    },
    enabled: enabled && Boolean(businessId) && jobId !== '',
  });
}

function byTotal(documents: MoneyDocument[], sort: string): MoneyDocument[] {
  const direction = { highest: -1, lowest: 1 }[sort];
  return direction ? documents.sort((a, b) => direction * (a.totalCents - b.totalCents)) : documents;
}

/** The documents of a view, still without their range. */
function findDocuments(kind: MoneyKind, businessId: string, view: MoneyView) {
  return {
    async range(from: number, to: number) {
      if (kind === 'invoice') {
        const { data, error } = await findInvoices(businessId, view).range(from, to);
        return { data: data?.map(toInvoice) ?? null, error };
      }
      const { data, error } = await findEstimates(businessId, view).range(from, to);
      return { data: data?.map(toEstimate) ?? null, error };
    },
  };
}

const LARGEST_NUMBER = 2_147_483_647;

function findInvoices(businessId: string, { search, status, sort, since, jobId }: MoneyView) {
  const number = Number(search);
  const isNumber = Number.isInteger(number) && number > 0 && number <= LARGEST_NUMBER;
  let invoices = supabase
    .from('invoices')
    .select(
      `id, status, line_items, discount, tax_rate, created_at, number, amount_paid, due_at, tax_treatment, subtotal_cents, tax_cents, total_cents, ${customerJoin(search !== '' && !isNumber)}`,
    )
    .eq('business_id', businessId);
  if (status === 'overdue') invoices = invoices.or(`status.eq.overdue,${pastItsDay()}`);
  else if (status !== 'all') invoices = invoices.filter('status', 'eq', status);
  if (isNumber) invoices = invoices.eq('number', number);
  else if (search !== '') invoices = invoices.or(containing(search, 'full_name'), CUSTOMER);
  if (since) invoices = invoices.or(`created_at.gte."${since}",status.in.(sent,partial,overdue)`);
  if (jobId) invoices = invoices.eq('job_id', jobId);
  return invoices.order('created_at', { ascending: sort === 'oldest' }).order('id');
}

/** What `isInvoiceOverdue` says of an invoice whose status doesn't. */
const pastItsDay = () => `and(status.in.(sent,partial),due_at.lt."${new Date().toISOString()}")`;

function findEstimates(businessId: string, { search, status, sort, since, jobId }: MoneyView) {
  let estimates = supabase
    .from('estimates')
    .select(
      `id, status, line_items, discount, tax_rate, tax_treatment, created_at, expires_at, ${customerJoin(search !== '')}`,
    )
    .eq('business_id', businessId);
  if (status !== 'all') estimates = estimates.filter('status', 'eq', status);
  if (search !== '') estimates = estimates.or(containing(search, 'full_name'), CUSTOMER);
  if (since) estimates = estimates.or(`created_at.gte."${since}",status.eq.sent`);
  if (jobId) estimates = estimates.eq('job_id', jobId);
  return estimates.order('created_at', { ascending: sort === 'oldest' }).order('id');
}

const CUSTOMER = { referencedTable: 'customers' };

/** A search by name leaves out documents whose customer doesn't match. */
const customerJoin = (isSearched: boolean) =>
  isSearched ? 'customers!inner(full_name)' : 'customers(full_name)';

type Found<Find extends (...input: never[]) => PromiseLike<{ data: unknown[] | null }>> = NonNullable<
  Awaited<ReturnType<Find>>['data']
>[number];

const common = (row: Found<typeof findInvoices> | Found<typeof findEstimates>) => ({
  id: row.id,
  status: row.status,
  customerName: row.customers?.full_name ?? 'reports.unknownCustomer',
  createdAt: row.created_at,
});

function toInvoice(row: Found<typeof findInvoices>): MoneyDocument {
  const { totalCents } = invoiceTotals({ ...row, line_items: readLines(row.line_items) });
  const paidCents = toCents(Number(row.amount_paid ?? 0));
  return {
    ...common(row),
    kind: 'invoice',
    number: row.number,
    totalCents,
    paidCents,
    outstandingCents: row.status === 'void' ? 0 : Math.max(0, totalCents - paidCents),
    dueAt: row.due_at,
  };
}

const toEstimate = (row: Found<typeof findEstimates>): MoneyDocument => ({
  ...common(row),
  kind: 'estimate',
  number: null,
  totalCents: storedEstimateTotals({ ...row, line_items: readLines(row.line_items) }).totalCents,
  paidCents: 0,
  outstandingCents: null,
  dueAt: row.expires_at,
});
