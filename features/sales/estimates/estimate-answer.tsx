import { useRouter } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { ask } from '@/platform/dialogs';
import { Button, Card, describeError, ErrorText, type Palette, spacing, type, useSubmit } from '@/ui';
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
  const answer = useSubmit(write, {
    label: t('requests.timeOffApprove'),
    done: (_answer, status) =>
      status === 'approved'
        ? { title: t('mobile.estimate.approvedToast'), description, variant: 'success' }
        : { title: t('mobile.estimate.declinedToast'), description },
  });
  return (
    <Card palette={palette} title={t('mobile.estimate.customersAnswer')}>
      <View style={styles.buttons}>
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('documents.portal.decline')}
          disabled={disabled || answer.busy}
          style={styles.button}
          onPress={() => answer.send('declined')}
        />
        <Button
          size="small"
          palette={palette}
          label={answer.label}
          busy={answer.busy}
          disabled={disabled}
          style={styles.button}
          onPress={() => answer.send('approved')}
        />
      </View>
      <ErrorText palette={palette} message={answer.problem && describeError(answer.problem)} />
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
  const { jobId, customer } = estimate;
  const convert = useSubmit(write, {
    label: t('requests.createJob'),
    done: (_answer, target) => ({
      title: t(target === 'job' ? 'jobs.createdSuccess' : 'mobile.estimate.invoiceCreated'),
      description: customer?.fullName,
      variant: 'success',
    }),
    leave: (made) => {
      if (made.jobId) router.navigate(`/job/${made.jobId}`);
      if (made.invoiceId) router.navigate(`/invoice/${made.invoiceId}`);
    },
  });
  // After a lost answer the job may be there all the same.
  const problem = write.variables === 'job' && jobId ? null : convert.problem;
  const askAndConvert = async (target: 'job' | 'invoice', label: string, message: string) => {
    const answer = await ask(label, message, [
      { value: 'cancel', label: t('common.cancel'), kind: 'cancel' },
      { value: 'go', label },
    ]);
    if (answer === 'go') convert.send(target);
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
            label={convert.label}
            busy={convert.busy}
            disabled={disabled}
            onPress={() => void askAndConvert('job', convert.label, t('mobile.estimate.convertJobHint'))}
          />
        )
      )}
      {canInvoice && (
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('invoices.dialog.createInvoice')}
          busy={convert.busy}
          disabled={disabled}
          onPress={() =>
            void askAndConvert(
              'invoice',
              t('invoices.dialog.createInvoice'),
              t('mobile.estimate.convertInvoiceHint'),
            )
          }
        />
      )}
      <ErrorText palette={palette} message={problem && describeError(problem)} />
    </Card>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
});
