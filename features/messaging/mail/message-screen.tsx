import { Stack, useRouter } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { Text } from 'react-native';
import { useBusinessTimezone } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Card,
  DetailRow,
  FormScreen,
  formatDateTime,
  NavRow,
  type Palette,
  PermittedScreen,
  type,
} from '@/ui';
import { MailActions } from './mail-actions';
import { MailLabels } from './mail-labels';
import { MailPage } from './mail-page';
import { MailTools } from './mail-tools';
import { useSetMailFlags } from './mail-writes';
import { type MailMessage, senderLabel, subjectOf } from './mailbox';

export function EmailMessageScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('mobile.job.message')}
      permission="customers:read"
      refusal={t('mobile.mailboxList.noPermission')}
    >
      <MailPage>{(message, palette) => <Message palette={palette} message={message} />}</MailPage>
    </PermittedScreen>
  );
}

interface MessageProps {
  palette: Palette;
  message: MailMessage;
}

function Message({ palette, message }: MessageProps) {
  const mayWrite = useMay('customers:write');
  useReadMark(message, mayWrite);
  return (
    <FormScreen
      palette={palette}
      // An e-mail may be long, with all earlier ones below it.
      footer={mayWrite && <MailActions palette={palette} message={message} />}
    >
      <Stack.Screen
        options={{ headerRight: () => mayWrite && <MailTools palette={palette} message={message} /> }}
      />
      <Head palette={palette} message={message} />
      <Card palette={palette}>
        <Text selectable style={[type.body, { lineHeight: 22, color: palette.foreground }]}>
          {message.body.trim()}
        </Text>
      </Card>
      {message.jobId !== null && <JobCard palette={palette} jobId={message.jobId} />}
    </FormScreen>
  );
}

/** Whoever works with the mailbox has read for everybody what they open. */
function useReadMark({ id, direction, read }: MailMessage, mayWrite: boolean) {
  const { mutate } = useSetMailFlags(id);
  const mark = useEffectEvent(() => mutate({ read: true }));
  const isNew = mayWrite && direction === 'inbound' && !read;
  useEffect(() => {
    if (isNew) mark();
  }, [isNew]);
}

function Head({ palette, message }: MessageProps) {
  const t = useT();
  const timeZone = useBusinessTimezone();
  const isInbound = message.direction === 'inbound';
  const address = isInbound ? message.fromAddress : message.toAddress;
  const sender = senderLabel(message);
  return (
    <Card palette={palette}>
      <Text selectable style={[type.title, { color: palette.foreground }]}>
        {subjectOf(message)}
      </Text>
      <Text selectable style={[type.heading, { color: palette.foreground }]}>
        {sender}
        {address && address !== sender && (
          <Text style={[type.caption, { color: palette.mutedForeground }]}>{`\n${address}`}</Text>
        )}
      </Text>
      <DetailRow
        palette={palette}
        label={t(isInbound ? 'purchaseOrders.status.received' : 'jobs.sentSuccess')}
        value={formatDateTime(message.receivedAt, { weekday: 'short', timeZone })}
      />
      {isInbound && (
        <DetailRow
          palette={palette}
          label={t('common.lookup.kinds.customer')}
          value={message.customerName ?? t('mobile.mailbox.nobodyOnFile')}
        />
      )}
      <MailLabels palette={palette} labels={message.labels} />
    </Card>
  );
}

function JobCard({ palette, jobId }: { palette: Palette; jobId: string }) {
  const t = useT();
  const router = useRouter();
  return (
    <Card palette={palette} title={t('mobile.mailbox.alreadyWork')} rows>
      <NavRow
        palette={palette}
        icon="briefcase-outline"
        label={t('mobile.estimate.openTheJob')}
        detail={t('mobile.mailbox.becameJob')}
        last
        onPress={() => router.navigate(`/job/${jobId}`)}
      />
    </Card>
  );
}
