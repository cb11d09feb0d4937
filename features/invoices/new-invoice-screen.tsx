import { useLocalSearchParams, useRouter } from 'expo-router';
import { readTogether } from '@/data/reading/read-together';
import { inEnglish, useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { useJobDetail } from '@/features/jobs/job-detail';
import { billableMinutes, useJobTimeEntries } from '@/features/jobs/time/job-time';
import { type JobBillableLine, useJobBillableUsage } from '@/features/jobs/usage/billable-usage';
import { type BusinessTax, useBusinessTax } from '@/features/sales/business-tax';
import type { CustomerChoice } from '@/features/sales/customer-picker';
import { useJobDocuments } from '@/features/sales/documents/documents';
import { useDocumentDraft } from '@/features/sales/lines/document-draft';
import { DocumentForm } from '@/features/sales/lines/document-form';
import { EMPTY_LINE_ITEM } from '@/features/sales/lines/line-items';
import { amountText } from '@/rules';
import { type Palette, PermittedScreen, ReadMeanwhile, usePalette } from '@/ui';
import { type JobToBill, JobToBillCard } from './job-to-bill';
import { useCreateInvoice } from './new-invoice';

type Params = { jobId?: string; customerId?: string; customerName?: string };

export function NewInvoiceScreen() {
  const t = useT();
  const { jobId, customerId, customerName } = useLocalSearchParams<Params>();
  const customer = customerId
    ? { id: customerId, fullName: customerName ?? t('common.lookup.kinds.customer') }
    : null;
  return (
    <PermittedScreen
      title={t('invoices.newInvoice')}
      permission="invoices:write"
      refusal={t('mobile.newInvoice.noPermission')}
    >
      {jobId ? <ForJob key={jobId} jobId={jobId} customer={customer} /> : <OnItsOwn customer={customer} />}
    </PermittedScreen>
  );
}

function OnItsOwn({ customer }: { customer: CustomerChoice | null }) {
  const palette = usePalette();
  const tax = useBusinessTax();
  return (
    <ReadMeanwhile palette={palette} read={tax}>
      <InvoiceForm palette={palette} tax={tax.data} customer={customer} />
    </ReadMeanwhile>
  );
}

/** Everything about the job has to be the latest before it is billed. */
function ForJob({ jobId, customer }: { jobId: string; customer: CustomerChoice | null }) {
  const palette = usePalette();
  const tax = useBusinessTax();
  const job = useJobDetail(jobId);
  const used = useJobBillableUsage(jobId);
  const time = useJobTimeEntries(jobId);
  const invoices = useJobDocuments('invoice', jobId);
  const seesEstimates = useMay('estimates:read');
  const estimates = useJobDocuments('estimate', jobId, { enabled: seesEstimates });
  const reads = [tax, job, used, time, invoices, ...(seesEstimates ? [estimates] : [])];
  return (
    <ReadMeanwhile palette={palette} read={readTogether(reads)}>
      <InvoiceForm
        palette={palette}
        tax={tax.data}
        customer={job.data ? job.data.customer : customer}
        job={{
          id: jobId,
          title: job.data?.title,
          used: used.data ?? [],
          unbilledMinutes: billableMinutes(time.data ?? []),
          invoices: invoices.data ?? [],
          estimates: estimates.data?.filter(({ status }) => status === 'approved') ?? [],
        }}
      />
    </ReadMeanwhile>
  );
}

const toItem = ({ kind, id, description, quantity, unitPrice }: JobBillableLine) => ({
  id: `${kind}:${id}`,
  line: {
    ...EMPTY_LINE_ITEM,
    description,
    quantity: amountText(quantity),
    unitPrice: amountText(unitPrice),
  },
});

interface InvoiceFormProps {
  palette: Palette;
  tax: BusinessTax | undefined;
  /** Whom it is for until the member picks somebody else. */
  customer: CustomerChoice | null;
  job?: JobToBill & { used: readonly JobBillableLine[] };
}

const WORDS = {
  title: 'invoices.newInvoice',
  send: 'invoices.dialog.createAndSend',
  keep: 'invoices.dialog.createInvoice',
  sent: 'invoices.sentSuccess',
  kept: 'mobile.estimate.invoiceCreated',
  notSent: 'mobile.newInvoice.createdNotSent',
} as const;

function InvoiceForm({ palette, tax, customer, job }: InvoiceFormProps) {
  const router = useRouter();
  const jobId = job?.id ?? null;
  const place = jobId ? (`job-invoice:${jobId}` as const) : (`new-invoice:${customer?.id ?? ''}` as const);
  const save = useCreateInvoice({ jobId, place });
  const draft = useDocumentDraft(place, { customer, items: job?.used.map(toItem) });
  return (
    <DocumentForm
      palette={palette}
      draft={draft}
      tax={tax}
      save={save}
      own={{ jobId }}
      leave={({ id }) => router.replace(`/invoice/${id}`)}
      words={WORDS}
      origin={useOrigin(job?.used.length ?? 0)}
    >
      {job && <JobToBillCard palette={palette} job={job} />}
    </DocumentForm>
  );
}

/** How many lines the job has brought. */
function useOrigin(count: number): string | null {
  const t = useT();
  if (count === 0) return null;
  const lines =
    count === 1 ? t('mobile.newInvoice.oneLineFromJob') : t('mobile.newInvoice.seededLines', { count });
  return lines + inEnglish(' Change or remove anything that should not be billed.', '');
}
