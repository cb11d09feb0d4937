import { Text } from 'react-native';
import { useDraft } from '@/data/sending/use-draft';
import { inEnglish, useT } from '@/data/translation';
import { normaliseSubject } from '@/rules';
import {
  Card,
  DetailRow,
  Field,
  FormScreen,
  type Palette,
  PermittedScreen,
  SubmitFooter,
  type,
  useSubmit,
  useWayBack,
} from '@/ui';
import { MailPage, useWritingRefusal } from './mail-page';
import { useReplyToEmail } from './mail-writes';
import { type MailMessage, senderLabel } from './mailbox';

export function ReplyScreen() {
  const t = useT();
  return (
    <PermittedScreen title={t('support.reply')} permission="customers:write" refusal={useWritingRefusal()}>
      <MailPage>{(message, palette) => <Reply palette={palette} message={message} />}</MailPage>
    </PermittedScreen>
  );
}

function Reply({ palette, message }: { palette: Palette; message: MailMessage }) {
  const t = useT();
  const goBack = useWayBack(`/email/${message.id}`);
  const reply = useReplyToEmail(message.id);
  const draft = useDraft({ place: reply.place, initial: '' });
  const submit = useSubmit(reply, {
    label: t('chat.room.send'),
    done: () => ({ title: t('mobile.emailReply.sent'), variant: 'success' }),
    leave: goBack,
  });
  const address = message.direction === 'inbound' ? message.fromAddress : message.toAddress;
  return (
    <FormScreen
      palette={palette}
      footer={<SubmitFooter palette={palette} submit={submit} input={draft.value.trim() || null} />}
    >
      <Card palette={palette}>
        <DetailRow palette={palette} label={t('chat.new.sendTo')} value={senderLabel(message)} />
        <DetailRow palette={palette} label={t('common.address')} value={address ?? ''} />
        <DetailRow
          palette={palette}
          label={t('support.subject')}
          value={`Re: ${normaliseSubject(message.subject) || inEnglish('your message', t('mobile.job.message'))}`}
        />
      </Card>
      <Card palette={palette}>
        <Field
          palette={palette}
          label={t('mobile.emailReply.yourReply')}
          placeholder={t('mobile.emailReply.placeholder')}
          multiline
          autoFocus
          value={draft.value}
          onChangeText={draft.change}
          style={{ minHeight: 200 }}
        />
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.emailReply.fromYou')}
        </Text>
      </Card>
      <Card palette={palette} title={t('mobile.emailReply.whatTheyWrote')}>
        <Text selectable style={[type.body, { color: palette.mutedForeground }]}>
          {message.body.trim()}
        </Text>
      </Card>
    </FormScreen>
  );
}
