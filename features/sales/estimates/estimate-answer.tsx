import { useRouter } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { ask } from '@/platform/dialogs';
import {
  Button,
  Card,
  describeError,
  ErrorText,
  type Palette,
  ReadSection,
  spacing,
  type,
  useSubmit,
} from '@/ui';
import { DocumentLinks } from '../documents/document-links';
import { useJobDocuments } from '../documents/documents';
import type { EstimateDetail, useConvertEstimate, useSetEstimateStatus } from './estimate';

interface AnswerProps {
  palette: Palette;
  estimate: EstimateDetail;
  write: ReturnType<typeof useSetEstimateStatus>;
  /** Something else about the estimate is on its way. */
  disabled: boolean;
}

/** For an answer that the customer gave on the doorstep or on the phone. */
export function CustomersAnswer({ palette, estimate, write, disabled }: AnswerProps) {
  const t = useT();
  const description = estimate.customer?.fullName;
  const decline = useSubmit(write, {
    label: t('documents.portal.decline'),
    done: () => ({ title: t('mobile.estimate.declinedToast'), description }),
  });
  const approve = useSubmit(write, {
    label: t('requests.timeOffApprove'),
    done: () => ({ title: t('mobile.estimate.approvedToast'), description, variant: 'success' }),
  });
  return (
    <Card palette={palette} title={t('mobile.estimate.customersAnswer')}>
      <View style={styles.buttons}>
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={decline.label}
          busy={decline.busy}
          disabled={disabled}
          style={styles.button}
          onPress={() => decline.send('declined')}
        />
        <Button
          size="small"
          palette={palette}
          label={approve.label}
          busy={approve.busy}
          disabled={disabled}
          style={styles.button}
          onPress={() => approve.send('approved')}
        />
      </View>
      <ErrorText palette={palette} message={write.error && describeError(write.error)} />
    </Card>
  );
}

interface ApprovedProps extends Omit<AnswerProps, 'write'> {
  write: ReturnType<typeof useConvertEstimate>;
}

/** What follows from a yes: the job and the invoice. */
export function ApprovedCard({ palette, estimate, write, disabled }: ApprovedProps) {
  const t = useT();
  const router = useRouter();
  const canBook = useMay('jobs:write');
  const canInvoice = useMay('invoices:write');
  const seesInvoices = useMay('invoices:read');
  const { jobId } = estimate;
  const description = estimate.customer?.fullName;
  const toJob = useSubmit(write, {
    label: t('requests.createJob'),
    done: () => ({ title: t('jobs.createdSuccess'), description, variant: 'success' }),
    leave: (made) => made.jobId && router.navigate(`/job/${made.jobId}`),
  });
  const toInvoice = useSubmit(write, {
    label: t('invoices.dialog.createInvoice'),
    done: () => ({ title: t('mobile.estimate.invoiceCreated'), description, variant: 'success' }),
    leave: (made) => made.invoiceId && router.navigate(`/invoice/${made.invoiceId}`),
  });
  // After a lost answer the job may be there all the same.
  const problem = write.variables === 'job' && jobId ? null : write.error;
  const askTo = async ({ label, send }: typeof toJob, target: 'job' | 'invoice', message: string) => {
    const answer = await ask(label, message, [
      { value: 'cancel', label: t('common.cancel'), kind: 'cancel' },
      { value: 'go', label },
    ]);
    if (answer === 'go') send(target);
  };
  return (
    <Card palette={palette} tone="good" title={t('estimates.statusLabels.approved')}>
      {jobId ? (
        <>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {t('mobile.estimate.jobAlreadyRaised')}
          </Text>
          <Button
            variant="quiet"
            size="small"
            palette={palette}
            label={t('mobile.estimate.openTheJob')}
            onPress={() => router.navigate(`/job/${jobId}`)}
          />
        </>
      ) : (
        canBook && (
          <Button
            size="small"
            palette={palette}
            label={toJob.label}
            busy={toJob.busy}
            disabled={disabled}
            onPress={() => void askTo(toJob, 'job', t('mobile.estimate.convertJobHint'))}
          />
        )
      )}
      {jobId && seesInvoices && <InvoicesOfJob palette={palette} jobId={jobId} />}
      {canInvoice && (
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={toInvoice.label}
          busy={toInvoice.busy}
          disabled={disabled}
          onPress={() => void askTo(toInvoice, 'invoice', t('mobile.estimate.convertInvoiceHint'))}
        />
      )}
      <ErrorText palette={palette} message={problem && describeError(problem)} />
    </Card>
  );
}

/** What was billed from the job must not be billed again from its estimate. */
function InvoicesOfJob({ palette, jobId }: { palette: Palette; jobId: string }) {
  return (
    <ReadSection palette={palette} read={useJobDocuments('invoice', jobId)}>
      {(invoices) => <DocumentLinks palette={palette} documents={invoices} />}
    </ReadSection>
  );
}

const styles = StyleSheet.create({
  // Both answers are final, and no question stands between them and the thumb.
  buttons: { flexDirection: 'row', gap: spacing.xxl },
  button: { flex: 1 },
});
