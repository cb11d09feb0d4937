import { Stack, useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { type ScrollViewInstance, StyleSheet, Text, View } from 'react-native';
import { useBusinessTimezone } from '@/data/business-settings';
import { useDraft } from '@/data/sending/use-draft';
import { inEnglish, useT } from '@/data/translation';
import { KeyboardSpace } from '@/platform/keyboard-space';
import {
  Field,
  formatDateTime,
  PageFooter,
  type Palette,
  ReadPage,
  SubmitFooter,
  spacing,
  type,
  UnsentWords,
  usePalette,
  useSubmit,
} from '@/ui';
import { useNewestInView } from '../newest-in-view';
import { isLater } from '../read-marks';
import { Bubble } from '../thread/bubble';
import { MessageList } from '../thread/message-list';
import { StatusBadge } from './status-badge';
import {
  type SupportThread,
  useMarkTicketRead,
  useReplyToTicket,
  useSupportThread,
  writerOf,
} from './support-threads';

export function SupportTicketScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <TicketPage key={id} id={id} />;
}

function TicketPage({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const thread = useSupportThread(id);
  useReadMark(thread.isFetchedAfterMount ? thread.data : null);
  return (
    <>
      <Stack.Screen
        options={{ headerShown: true, title: thread.data?.subject ?? t('mobile.support.ticket') }}
      />
      <ReadPage
        palette={palette}
        read={thread}
        couldNotLoad={t('mobile.dashboard.couldNotLoad')}
        missing={{ title: t('mobile.emailJob.notHere'), body: t('mobile.support.gone') }}
      >
        {(ticket) => <Ticket palette={palette} ticket={ticket} />}
      </ReadPage>
    </>
  );
}

/** What stands on the open page has been read, also an answer that came while it was open. */
function useReadMark(ticket: SupportThread | null | undefined) {
  const inFront = useIsFocused();
  const { mutate } = useMarkTicketRead(ticket?.id ?? '');
  const newest = ticket?.last?.at;
  const unmarked = inFront && ticket && newest && isLater(newest, ticket.lastReadAt) ? newest : null;
  const mark = useEffectEvent(mutate);
  useEffect(() => {
    if (unmarked) mark(unmarked);
  }, [unmarked]);
}

interface TicketProps {
  palette: Palette;
  ticket: SupportThread;
}

function Ticket({ palette, ticket }: TicketProps) {
  const t = useT();
  const timeZone = useBusinessTimezone();
  const { scrolling, showNewest } = useNewestInView<ScrollViewInstance>(ticket.last?.id);
  const raised = formatDateTime(ticket.createdAt, { timeZone });
  return (
    <KeyboardSpace style={{ backgroundColor: palette.background }}>
      <MessageList
        messages={ticket.messages}
        view={scrolling}
        start={
          <View style={styles.raised}>
            {/* The header has one line for it. */}
            <Text style={[type.heading, styles.subject, { color: palette.foreground }]}>
              {ticket.subject}
            </Text>
            <StatusBadge palette={palette} isOpen={ticket.isOpen} />
            <Text style={[type.caption, { color: palette.mutedForeground }]}>
              {inEnglish(`Raised ${raised}`, raised)}
            </Text>
          </View>
        }
        draw={(message) => (
          <Bubble
            key={message.id}
            palette={palette}
            sent={!message.fromSupport}
            heading={writerOf(t, message)}
            body={message.body}
            at={message.at}
            timeZone={timeZone}
          />
        )}
      />
      <Answer palette={palette} ticket={ticket} onSend={showNewest} />
    </KeyboardSpace>
  );
}

interface AnswerProps extends TicketProps {
  onSend: () => void;
}

/** Where the business writes back for as long as the ticket is open. */
function Answer({ palette, ticket, onSend }: AnswerProps) {
  const t = useT();
  const reply = useReplyToTicket(ticket.id);
  const draft = useDraft({ place: reply.place, initial: '' });
  const submit = useSubmit(reply, {
    label: t('chat.room.send'),
    done: () => ({ title: t('jobs.sentSuccess'), variant: 'success' }),
  });
  if (!ticket.isOpen) {
    return (
      <PageFooter palette={palette}>
        <UnsentWords palette={palette} text={draft.value} onDiscard={draft.drop} />
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.support.closedHint')}
        </Text>
      </PageFooter>
    );
  }
  return (
    <PageFooter palette={palette}>
      <Field
        palette={palette}
        label={t('support.reply')}
        placeholder={t('mobile.support.replyPlaceholder')}
        multiline
        value={draft.value}
        onChangeText={draft.change}
        style={{ minHeight: 88, maxHeight: 160 }}
      />
      <SubmitFooter
        palette={palette}
        submit={{
          ...submit,
          send(text) {
            onSend();
            submit.send(text);
          },
        }}
        input={draft.value.trim() || null}
      />
    </PageFooter>
  );
}

const styles = StyleSheet.create({
  subject: { flexBasis: '100%' },
  raised: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
});
