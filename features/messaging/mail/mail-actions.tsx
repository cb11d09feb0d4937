import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { type CustomerChoice, CustomerPicker } from '@/features/sales/customer-picker';
import { Action, ActionRow, Heading, type Palette, type, useSubmit } from '@/ui';
import { useSetMailFlags } from './mail-writes';
import type { MailMessage } from './mailbox';

interface MailActionsProps {
  palette: Palette;
  message: MailMessage;
}

/** What can come of an e-mail. */
export function MailActions({ palette, message }: MailActionsProps) {
  const t = useT();
  const router = useRouter();
  const mayBook = useMay('jobs:write');
  const [isFiling, setFiling] = useState(false);
  const { id, direction, customerId, jobId } = message;
  const isInbound = direction === 'inbound';
  const canFile = isInbound && customerId === null;
  return (
    <>
      {isFiling && canFile && <Filing palette={palette} messageId={id} />}
      <ActionRow pairs>
        <Action
          palette={palette}
          icon="arrow-undo-outline"
          label={t('support.reply')}
          onPress={() => router.navigate(`/email/reply/${id}`)}
        />
        {canFile && (
          <Action
            palette={palette}
            icon="person-add-outline"
            label={t('mobile.mailbox.fileIt')}
            onPress={() => setFiling(true)}
          />
        )}
        {mayBook && isInbound && jobId === null && (
          <Action
            palette={palette}
            icon="briefcase-outline"
            label={t('requests.createJob')}
            onPress={() => router.navigate(`/email/job/${id}`)}
          />
        )}
      </ActionRow>
    </>
  );
}

/** Asks whom an unknown sender's e-mail belongs to. */
function Filing({ palette, messageId }: { palette: Palette; messageId: string }) {
  const t = useT();
  const [chosen, setChosen] = useState<CustomerChoice | null>(null);
  const { mutateAsync, error } = useSetMailFlags(messageId);
  const write = (customer: CustomerChoice) => {
    setChosen(customer);
    return mutateAsync({ customerId: customer.id });
  };
  const file = useSubmit(
    { mutateAsync: write, error },
    {
      label: t('mobile.mailbox.fileIt'),
      done: (_answer, { fullName }: CustomerChoice) => ({
        title: t('mobile.mailbox.filedUnder', { name: fullName }),
        variant: 'success',
      }),
      couldNot: t('mobile.mailbox.fileError'),
    },
  );
  return (
    <>
      <Heading palette={palette}>{t('mobile.mailbox.whoFrom')}</Heading>
      <CustomerPicker palette={palette} value={file.busy ? chosen : null} onChange={file.send} />
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.mailbox.fileHint')}</Text>
    </>
  );
}
