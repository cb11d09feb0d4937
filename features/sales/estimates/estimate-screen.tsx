import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  DeleteButton,
  formatCurrency,
  type Palette,
  RecordPage,
  RecordScreen,
  type Submit,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { useDocumentDays } from '../documents/document-days';
import { DocumentHeadline } from '../documents/document-headline';
import { PricedLines } from '../lines/priced-lines';
import { TotalRow } from '../lines/total-row';
import {
  type EstimateDetail,
  useConvertEstimate,
  useDeleteEstimate,
  useEstimate,
  useSendEstimate,
  useSetEstimateStatus,
} from './estimate';
import { ApprovedCard, CustomersAnswer } from './estimate-answer';
import { EstimatePhotos } from './estimate-photos';

export function EstimateScreen() {
  const t = useT();
  return <RecordScreen title={t('documents.estimate')} permission="estimates:read" page={Estimate} />;
}

function Estimate({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  // The page may learn that the estimate is gone, and hide the button, before the answer comes.
  const remove = useSubmit(useDeleteEstimate(id), {
    label: t('mobile.estimate.deleteTitle'),
    leave: useWayBack('/estimates'),
    done: () => ({ title: t('mobile.estimate.deleted') }),
  });
  return (
    <RecordPage
      palette={palette}
      read={useEstimate(id)}
      couldNotLoad={t('mobile.estimate.loadError')}
      missing={{ body: t('mobile.gone.estimate') }}
    >
      {(record) => <EstimatePage palette={palette} estimate={record} remove={remove} />}
    </RecordPage>
  );
}

interface EstimateProps {
  palette: Palette;
  estimate: EstimateDetail;
}

function EstimatePage({ palette, estimate, remove }: EstimateProps & { remove: Submit<void> }) {
  const t = useT();
  const currency = useCurrency();
  const canWrite = useMay('estimates:write');
  const { status, customer, totals } = estimate;
  const send = useSubmit(useSendEstimate(estimate.id), {
    label: t(status === 'draft' ? 'chat.room.send' : 'estimates.detail.resend'),
    done: () => ({
      title: t('estimates.detail.sentSuccess'),
      description: customer?.fullName,
      variant: 'success',
    }),
  });
  const answer = useSetEstimateStatus(estimate.id);
  const convert = useConvertEstimate(estimate.id);
  const isBusy = send.busy || answer.isPending || convert.isPending;
  const isOpen = status !== 'approved' && status !== 'declined';
  return (
    <>
      <DocumentHeadline
        palette={palette}
        kind="estimate"
        status={status}
        customer={customer}
        dates={useDates(estimate)}
        amount={{ label: t('common.total'), cents: totals.totalCents }}
        send={canWrite ? send : null}
      />
      <PricedLines
        palette={palette}
        lines={estimate.lineItems}
        counted={estimate.countedLines}
        discount={estimate.discount}
        taxRate={estimate.taxRate}
        totals={totals}
      >
        {estimate.depositCents > 0 && (
          <TotalRow
            palette={palette}
            label={t('mobile.estimate.depositPaid')}
            amount={formatCurrency(estimate.depositCents, currency)}
          />
        )}
      </PricedLines>
      {canWrite && isOpen && (
        <CustomersAnswer palette={palette} estimate={estimate} write={answer} disabled={isBusy} />
      )}
      {status === 'approved' && (
        <ApprovedCard palette={palette} estimate={estimate} write={convert} disabled={isBusy} />
      )}
      <EstimatePhotos palette={palette} estimate={estimate} canWrite={canWrite} />
      {canWrite && <DeleteEstimate palette={palette} remove={remove} />}
    </>
  );
}

/** Only what has left the house was sent. */
function useDates({ status, createdAt, expiresAt }: EstimateDetail): string {
  const t = useT();
  const { made: when, end: expires } = useDocumentDays(createdAt, expiresAt);
  if (status === 'draft') return `${t('mobile.newEstimate.saved')} · ${when}`;
  return expires
    ? t('mobile.estimate.sentExpires', { when, expires })
    : t('mobile.estimate.sentOn', { when });
}

function DeleteEstimate({ palette, remove }: { palette: Palette; remove: Submit<void> }) {
  const t = useT();
  return (
    <DeleteButton
      palette={palette}
      submit={remove}
      question={{
        title: t('mobile.estimate.deleteTitle'),
        message: t('estimates.detail.confirmDelete'),
        cancelLabel: t('mobile.common.keep'),
      }}
    />
  );
}
