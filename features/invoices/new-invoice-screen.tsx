import { useLocalSearchParams, useRouter } from 'expo-router';
import { Text } from 'react-native';
import { readTogether } from '@/data/read-together';
import { inEnglish, useT } from '@/data/translation';
import { type JobBillableLine, useJobBillableUsage } from '@/features/jobs/billable-usage';
import { useJobDetail } from '@/features/jobs/job-detail';
import { billableMinutes, useJobTimeEntries } from '@/features/jobs/job-time';
import { type BusinessTax, useBusinessTax } from '@/features/sales/business-tax';
import type { CustomerChoice } from '@/features/sales/customer-picker';
import { Adjustments } from '@/features/sales/lines/adjustments';
import { useDocumentDraft } from '@/features/sales/lines/document-draft';
import { chargedLines, EMPTY_LINE_ITEM, hasUnclearLine, toAmount } from '@/features/sales/lines/line-items';
import { LineItemsEditor } from '@/features/sales/lines/line-items-editor';
import { RecipientCard } from '@/features/sales/lines/recipient-card';
import { amountText, isUnclearAmount } from '@/rules';
import {
  Card,
  FormScreen,
  type Palette,
  PermittedScreen,
  ReadMeanwhile,
  SubmitFooter,
  type,
  usePalette,
  useSubmit,
} from '@/ui';
import { type JobToBill, JobToBillCard } from './job-to-bill';
import { type InvoiceInput, useCreateInvoice, useJobInvoices } from './new-invoice';

type Params = { jobId?: string; customerId?: string; customerName?: string };

export function NewInvoiceScreen() {
  const t = useT();
  const { jobId, customerId, customerName } = useLocalSearchParams<Params>();
  const customer = customerId && customerName ? { id: customerId, fullName: customerName } : null;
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
  const invoices = useJobInvoices(jobId);
  return (
    <ReadMeanwhile palette={palette} read={readTogether([tax, job, used, time, invoices])}>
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

function InvoiceForm({ palette, tax, customer: usual, job }: InvoiceFormProps) {
  const t = useT();
  const router = useRouter();
  const jobId = job?.id ?? null;
  const record = `new-invoice:${jobId ?? usual?.id ?? ''}`;
  const draft = useDocumentDraft(record, { items: job?.used.map(toItem) });
  const { lines, discount, treatment } = draft.fields;
  const customer = draft.fields.customer ?? usual;
  const create = useCreateInvoice({ jobId, draft: record, mayBeDone: draft.wasInterrupted });
  const save = useSubmit(
    {
      mutateAsync: (invoice: InvoiceInput) => draft.send(() => create.mutateAsync(invoice)),
      error: create.error,
    },
    {
      label: t('invoices.dialog.createAndSend'),
      leave: ({ id }) => router.replace(`/invoice/${id}`),
      done: ({ sendError }, { send }) =>
        sendError === undefined
          ? {
              title: t(send ? 'invoices.sentSuccess' : 'mobile.estimate.invoiceCreated'),
              description: customer?.fullName,
              variant: 'success',
            }
          : {
              title: t('mobile.newInvoice.createdNotSent'),
              description: sendError || undefined,
              variant: 'warning',
            },
    },
  );

  const lineItems = chargedLines(lines, tax, treatment);
  const isUnclear = hasUnclearLine(lines) || isUnclearAmount(discount);
  const input = (send: boolean): InvoiceInput | null =>
    customer && lineItems.length > 0 && !isUnclear
      ? {
          customerId: customer.id,
          lineItems,
          discount: toAmount(discount),
          taxRatePercent: 0,
          taxTreatment: treatment,
          jobId,
          send,
        }
      : null;

  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          submit={{ ...save, busy: save.busy || draft.isSending }}
          input={input(true)}
          other={{ label: t('invoices.dialog.createInvoice'), input: input(false) }}
        />
      }
    >
      <RecipientCard
        palette={palette}
        customer={customer}
        onChange={(chosen) => draft.edit({ customer: chosen })}
        discard={draft.isBegun && !draft.isSending && { what: t('invoices.newInvoice'), drop: draft.drop }}
      />
      {job && <JobToBillCard palette={palette} job={job} />}
      <Card palette={palette} title={t('jobs.addDialog.sections.work')}>
        {job && job.used.length > 0 && (
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {job.used.length === 1
              ? t('mobile.newInvoice.oneLineFromJob')
              : t('mobile.newInvoice.seededLines', { count: job.used.length })}
            {inEnglish(' Change or remove anything that should not be billed.', '')}
          </Text>
        )}
        <LineItemsEditor
          palette={palette}
          items={lines}
          onChange={draft.editLines}
          discount={discount}
          tax={tax}
          treatment={treatment}
        />
      </Card>
      <Adjustments
        palette={palette}
        discount={discount}
        onDiscount={(typed) => draft.edit({ discount: typed })}
        tax={tax}
        treatment={treatment}
        onTreatment={(chosen) => draft.edit({ treatment: chosen })}
      />
    </FormScreen>
  );
}
