import { type Href, useRouter } from 'expo-router';
import { View } from 'react-native';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { ask } from '@/platform/dialogs';
import { useWayBack } from '@/shell/way-back';
import {
  Button,
  Card,
  confirmDestructive,
  describeError,
  ErrorText,
  ListRow,
  type Palette,
  touch,
  useToast,
} from '@/ui';
import { type JobDetail, useDeleteJob, useSendJobMessage } from './job-detail';
import { Section } from './section';

interface JobOfficeProps {
  job: JobDetail;
  palette: Palette;
}

const MESSAGES = [
  {
    kind: 'reminder',
    button: 'jobs.appointmentReminder.sendReminder',
    title: 'jobs.appointmentReminder.title',
    body: 'jobs.appointmentReminder.description',
  },
  {
    kind: 'review',
    button: 'jobs.reviewRequest.sendReviewRequest',
    title: 'jobs.reviewRequest.title',
    body: 'jobs.reviewRequest.description',
  },
] as const;

/** E-mails that the service writes to the customer when asked. */
export function SendToCustomer({ job, palette }: JobOfficeProps) {
  const t = useT();
  const { showToast } = useToast();
  const message = useSendJobMessage(job.id);

  async function send({ kind, title, body }: (typeof MESSAGES)[number]) {
    const answer = await ask(t(title), t(body), [
      { value: 'not-now', label: t('mobile.job.notNow'), kind: 'cancel' },
      { value: 'send', label: t('chat.room.send') },
    ]);
    if (answer !== 'send') return;
    message.mutate(kind, {
      onSuccess: () =>
        showToast({
          title: t('jobs.sentSuccess'),
          description: job.customer?.fullName ?? 'the customer',
          variant: 'success',
        }),
      onError: (error) =>
        showToast({ title: t('jobs.sentError'), description: describeError(error), variant: 'warning' }),
    });
  }

  return (
    <Card palette={palette} title={t('customers.detail.portal.sendToCustomer')}>
      <View style={{ flexDirection: 'row', gap: touch.gap }}>
        {MESSAGES.map((each) => (
          <Button
            key={each.kind}
            variant="quiet"
            size="small"
            palette={palette}
            label={t(each.button)}
            busy={message.isPending}
            style={{ flex: 1 }}
            onPress={() => send(each)}
          />
        ))}
      </View>
    </Card>
  );
}

interface MoreRow {
  title: MessageKey;
  subtitle: MessageKey;
  href: Href;
}

/** The ways to the job's further screens. */
export function MoreAboutJob({
  job,
  palette,
  permissions,
}: JobOfficeProps & { permissions: readonly string[] }) {
  const t = useT();
  const router = useRouter();
  const { id, customer } = job;
  const rows: MoreRow[] = [
    {
      title: 'jobs.timeTracking.title',
      subtitle: 'mobile.job.timeTrackingSubtitle',
      href: `/job/time/${id}`,
    },
  ];
  if (permissions.includes('invoices:write')) {
    const invoice = { jobId: id, customerId: customer?.id ?? '', customerName: customer?.fullName ?? '' };
    rows.push(
      {
        title: 'invoices.dialog.createInvoice',
        subtitle: 'mobile.job.createInvoiceSubtitle',
        href: { pathname: '/invoice/new', params: invoice },
      },
      {
        title: 'jobs.paymentSchedule.title',
        subtitle: 'mobile.job.paymentScheduleSubtitle',
        href: `/job/milestones/${id}`,
      },
    );
  }
  if (permissions.includes('team:manage')) {
    rows.push({
      title: 'jobs.profit.subcontractors',
      subtitle: 'mobile.job.subcontractorsSubtitle',
      href: `/job/subcontractors/${id}`,
    });
  }
  return (
    <Card palette={palette} title={t('mobile.job.more')} rows>
      {rows.map(({ title, subtitle, href }, place) => (
        <ListRow
          key={title}
          palette={palette}
          title={t(title)}
          subtitle={t(subtitle)}
          last={place === rows.length - 1}
          onPress={() => router.navigate(href)}
        />
      ))}
    </Card>
  );
}

export function DeleteJob({ job, palette }: JobOfficeProps) {
  const t = useT();
  const goBack = useWayBack('/jobs');
  const { showToast } = useToast();
  const deletion = useDeleteJob(job.id);

  async function remove() {
    // The page may learn that the job is gone, and close this button, before the answer comes.
    const answer = await deletion.mutateAsync();
    goBack();
    showToast({ title: t('mobile.job.deleted'), description: answer?.title });
  }

  const confirm = () =>
    confirmDestructive({
      title: t('jobs.deleteJob'),
      message: t('jobs.deleteJobConfirm'),
      cancelLabel: t('mobile.common.keep'),
      onConfirm: () => void remove().catch(() => undefined),
    });
  return (
    <Section palette={palette}>
      <ErrorText palette={palette} message={deletion.error && describeError(deletion.error)} />
      <Button
        variant="danger"
        palette={palette}
        label={t('jobs.deleteJob')}
        busy={deletion.isPending}
        onPress={confirm}
      />
    </Section>
  );
}
