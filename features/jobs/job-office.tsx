import { type Href, useRouter } from 'expo-router';
import { View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import type { MessageKey } from '@/i18n';
import { ask } from '@/platform/dialogs';
import {
  Button,
  Card,
  DeleteButton,
  ListRow,
  type Palette,
  Section,
  type Submit,
  touch,
  useSubmit,
} from '@/ui';
import { type JobDetail, useSendJobMessage } from './job-detail';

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
  const message = useSubmit(useSendJobMessage(job.id), {
    label: t('customers.detail.portal.sendToCustomer'),
    done: () => ({
      title: t('jobs.sentSuccess'),
      description: job.customer?.fullName ?? 'the customer',
      variant: 'success',
    }),
    couldNot: t('jobs.sentError'),
  });

  async function send({ kind, title, body }: (typeof MESSAGES)[number]) {
    const answer = await ask(t(title), t(body), [
      { value: 'not-now', label: t('mobile.job.notNow'), kind: 'cancel' },
      { value: 'send', label: t('chat.room.send') },
    ]);
    if (answer === 'send') message.send(kind);
  }

  return (
    <Card palette={palette} title={message.label}>
      <View style={{ flexDirection: 'row', gap: touch.gap }}>
        {MESSAGES.map((each) => (
          <Button
            key={each.kind}
            variant="quiet"
            size="small"
            palette={palette}
            label={t(each.button)}
            busy={message.busy}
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
export function MoreAboutJob({ job, palette }: JobOfficeProps) {
  const t = useT();
  const router = useRouter();
  const canInvoice = useMay('invoices:write');
  const canManageTeam = useMay('team:manage');
  const { id, customer } = job;
  const rows: MoreRow[] = [
    {
      title: 'jobs.timeTracking.title',
      subtitle: 'mobile.job.timeTrackingSubtitle',
      href: `/job/time/${id}`,
    },
  ];
  if (canInvoice) {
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
  if (canManageTeam) {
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

export function DeleteJob({ remove, palette }: { remove: Submit<void>; palette: Palette }) {
  const t = useT();
  return (
    <Section palette={palette}>
      <DeleteButton
        palette={palette}
        submit={remove}
        question={{
          title: t('jobs.deleteJob'),
          message: t('jobs.deleteJobConfirm'),
          cancelLabel: t('mobile.common.keep'),
        }}
      />
    </Section>
  );
}
