import { useLocalSearchParams } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { formatCurrency } from '@/rules';
import {
  Badge,
  Button,
  Card,
  DeleteButton,
  describeError,
  ErrorText,
  formatDate,
  type Palette,
  PermittedScreen,
  ReadPage,
  RefreshControl,
  Screen,
  spacing,
  type,
  usePalette,
  usePullToRefresh,
  useSubmit,
  useWayBack,
} from '@/ui';
import { useContactLinks } from '../contact-links';
import { TotalRow } from '../lines/line-items-editor';
import { PricedLines } from '../lines/priced-lines';
import { documentStatus } from '../money/status';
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
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <PermittedScreen title={t('documents.estimate')} permission="estimates:read">
      <Estimate key={id} id={id} />
    </PermittedScreen>
  );
}

function Estimate({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const estimate = useEstimate(id);
  const pull = usePullToRefresh(estimate);
  return (
    <ReadPage
      palette={palette}
      read={estimate}
      couldNotLoad={t('mobile.estimate.loadError')}
      missing={{ title: t('mobile.estimate.loadError'), body: t('mobile.gone.estimate') }}
    >
      {(record) => (
        <Screen palette={palette} scroll refreshControl={<RefreshControl palette={palette} {...pull} />}>
          <EstimatePage palette={palette} estimate={record} />
        </Screen>
      )}
    </ReadPage>
  );
}

interface EstimateProps {
  palette: Palette;
  estimate: EstimateDetail;
}

function EstimatePage({ palette, estimate }: EstimateProps) {
  const t = useT();
  const currency = useCurrency();
  const canWrite = useMay('estimates:write');
  const send = useSendEstimate(estimate.id);
  const answer = useSetEstimateStatus(estimate.id);
  const convert = useConvertEstimate(estimate.id);
  const isBusy = send.isPending || answer.isPending || convert.isPending;
  const isOpen = estimate.status !== 'approved' && estimate.status !== 'declined';
  return (
    <>
      <Headline palette={palette} estimate={estimate} write={canWrite ? send : null} />
      <PricedLines
        palette={palette}
        lines={estimate.lineItems}
        counted={estimate.countedLines}
        taxRate={estimate.taxRate}
        totals={estimate.totals}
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
      {estimate.status === 'approved' && (
        <ApprovedCard palette={palette} estimate={estimate} write={convert} disabled={isBusy} />
      )}
      <EstimatePhotos palette={palette} estimate={estimate} canWrite={canWrite} />
      {canWrite && <DeleteEstimate palette={palette} estimate={estimate} />}
    </>
  );
}

interface HeadlineProps extends EstimateProps {
  /** Null for a member who may not send it. */
  write: ReturnType<typeof useSendEstimate> | null;
}

function Headline({ palette, estimate, write }: HeadlineProps) {
  const t = useT();
  const currency = useCurrency();
  const { call } = useContactLinks();
  const { customer, status, totals } = estimate;
  const { label, tone } = documentStatus('estimate', status);
  const phone = customer?.phone;
  return (
    <Card palette={palette}>
      <View style={styles.line}>
        <View style={{ flex: 1 }}>
          <Text style={[type.heading, { color: palette.foreground }]}>
            {customer?.fullName ?? t('reports.unknownCustomer')}
          </Text>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>{useDates(estimate)}</Text>
        </View>
        <Badge palette={palette} label={t(label)} tone={tone} />
      </View>
      <View>
        <Text style={[type.label, { color: palette.mutedForeground }]}>{t('common.total')}</Text>
        <Text style={[type.title, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>
          {formatCurrency(totals.totalCents, currency)}
        </Text>
      </View>
      <View style={styles.buttons}>
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('dashboard.call')}
          disabled={!phone}
          style={styles.button}
          onPress={() => phone && void call(phone)}
        />
        {write && <SendButton palette={palette} estimate={estimate} write={write} />}
      </View>
      <ErrorText palette={palette} message={write?.error && describeError(write.error)} />
    </Card>
  );
}

/** Only what has left the house was sent. */
function useDates({ status, createdAt, expiresAt }: EstimateDetail): string {
  const t = useT();
  const when = formatDate(createdAt, { year: 'always' });
  if (status === 'draft') return t('mobile.invoice.raised', { date: when });
  if (!expiresAt) return t('mobile.estimate.sentOn', { when });
  const isSameYear = new Date(expiresAt).getFullYear() === new Date(createdAt).getFullYear();
  const expires = formatDate(expiresAt, { year: isSameYear ? 'never' : 'always' });
  return t('mobile.estimate.sentExpires', { when, expires });
}

function SendButton({
  palette,
  estimate,
  write,
}: EstimateProps & { write: NonNullable<HeadlineProps['write']> }) {
  const t = useT();
  const send = useSubmit(write, {
    label: t(estimate.status === 'draft' ? 'chat.room.send' : 'estimates.detail.resend'),
    done: () => ({
      title: t('estimates.detail.sentSuccess'),
      description: estimate.customer?.fullName,
      variant: 'success',
    }),
  });
  return (
    <Button
      size="small"
      palette={palette}
      label={send.label}
      busy={send.busy}
      style={styles.button}
      onPress={() => send.send()}
    />
  );
}

function DeleteEstimate({ palette, estimate }: EstimateProps) {
  const t = useT();
  const remove = useSubmit(useDeleteEstimate(estimate.id), {
    label: t('mobile.estimate.deleteTitle'),
    leave: useWayBack('/estimates'),
    done: () => ({ title: t('mobile.estimate.deleted') }),
  });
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

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.md },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
});
