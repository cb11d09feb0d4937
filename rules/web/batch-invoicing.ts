/*
 * Turns jobs into the contents of invoices, one per job or one per customer, and counts the
 * outcome. Jobs without line items are dropped before grouping, so they reach no invoice either
 * way. The summary is counted from the invoices that the grouping itself makes, so the two can't
 * drift apart.
 */
import type { LineItem } from '../documents/tax-and-totals';
import { groupBy } from '../group-by';

export interface BillableJob {
  id: string;
  customerId: string;
  number: number | string | null;
  title: string;
  lineItems: readonly LineItem[];
}

export type BatchGrouping = 'per-customer' | 'per-job';

export interface BatchInvoice {
  customerId: string;
  /** Null when the invoice covers several jobs. */
  jobId: string | null;
  jobIds: string[];
  lineItems: readonly LineItem[];
}

export interface BatchSummary {
  invoiceCount: number;
  jobCount: number;
  /** Jobs with nothing to bill. */
  skippedCount: number;
}

export function isInvoiceable(job: Pick<BillableJob, 'lineItems'>): boolean {
  return job.lineItems.length > 0;
}

export function groupJobsForInvoicing(jobs: readonly BillableJob[], grouping: BatchGrouping): BatchInvoice[] {
  const billable = jobs.filter(isInvoiceable);
  if (grouping === 'per-job') return billable.map(invoiceForJob);
  const customers = groupBy(billable, (job) => job.customerId);
  return Array.from(customers, ([customerId, own]) => {
    const [job, ...others] = own;
    // A customer with one job gets the same invoice as under "per-job": jobId is set and the
    // descriptions stay without the job's name.
    if (job && others.length === 0) return invoiceForJob(job);
    const jobIds = own.map(({ id }) => id);
    return { customerId, jobId: null, jobIds, lineItems: own.flatMap(linesNamingJob) };
  });
}

export function summariseBatch(jobs: readonly BillableJob[], grouping: BatchGrouping): BatchSummary {
  const invoices = groupJobsForInvoicing(jobs, grouping);
  const jobCount = invoices.reduce((total, invoice) => total + invoice.jobIds.length, 0);
  // A billable job lands on exactly one invoice, so the difference is the jobs without lines: 4
  // given, 3 invoiced, 1 skipped.
  return { invoiceCount: invoices.length, jobCount, skippedCount: jobs.length - jobCount };
}

function invoiceForJob({ id, customerId, lineItems }: BillableJob): BatchInvoice {
  return { customerId, jobId: id, jobIds: [id], lineItems };
}

/** On an invoice for several jobs each line tells which one it belongs to. */
function linesNamingJob({ number, title, lineItems }: BillableJob): LineItem[] {
  const job = number === null ? title : `#${number} ${title}`;
  return lineItems.map((line) => ({ ...line, description: `${job} — ${line.description}` }));
}
