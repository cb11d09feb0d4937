import { useRouter } from 'expo-router';
import { holdsDraft } from '@/data/drafts';
import { useT } from '@/data/translation';
import {
  Badge,
  Button,
  EmptyState,
  Fab,
  formatRecent,
  List,
  ListRow,
  type Palette,
  PermittedScreen,
  ReadPage,
  usePalette,
  usePullToRefresh,
} from '@/ui';
import { oneLine } from '../one-line';
import { type ChatConversation, useChatChannels } from './conversations';
import { chatDraft } from './messages';
import { useDeletion } from './use-deletion';

/** The chat tab: with whom the member talks, and what is new. */
export const ChatScreen = () => (
  <PermittedScreen permission="chat:access">
    <Conversations />
  </PermittedScreen>
);

function Conversations() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const channels = useChatChannels();
  const pull = usePullToRefresh(channels);
  const start = () => router.navigate('/message/new');

  const deletion = useDeletion((channelId) => {
    // What the member had typed there can still be copied.
    if (holdsDraft(chatDraft(channelId))) router.navigate(`/message/${channelId}`);
  });

  return (
    <ReadPage palette={palette} read={channels} couldNotLoad={t('mobile.chatList.loadError')}>
      {(conversations) => (
        <>
          <List
            palette={palette}
            fab
            data={conversations}
            keyExtractor={({ channelId }) => channelId}
            renderItem={({ item, index }) => (
              <ConversationRow
                palette={palette}
                conversation={item}
                last={index === conversations.length - 1}
                onDelete={() => deletion.ask(item)}
              />
            )}
            {...pull}
            ListEmptyComponent={
              <EmptyState
                palette={palette}
                title={t('mobile.chatList.empty')}
                body={t('mobile.chatList.emptyHint')}
                action={<Button palette={palette} label={t('mobile.chatList.start')} onPress={start} />}
              />
            }
          />
          <Fab palette={palette} label={t('mobile.chatList.newConversation')} onPress={start} />
        </>
      )}
    </ReadPage>
  );
}

interface ConversationRowProps {
  palette: Palette;
  conversation: ChatConversation;
  last: boolean;
  onDelete: () => void;
}

function ConversationRow({ palette, conversation, last, onDelete }: ConversationRowProps) {
  const t = useT();
  const router = useRouter();
  const { channelId, type, displayName, preview, lastMessageAt, unread } = conversation;
  return (
    <ListRow
      palette={palette}
      title={displayName}
      subtitle={preview === null ? t('chat.layout.noMessagesYetPreview') : oneLine(preview)}
      trailing={
        unread > 0 ? (
          <Badge palette={palette} tone="danger" label={unread > 99 ? '99+' : String(unread)} />
        ) : (
          type === 'group' && <Badge palette={palette} label={t('chat.group')} />
        )
      }
      meta={formatRecent(lastMessageAt, { weekdayThisWeek: true })}
      last={last}
      onPress={() => router.navigate(`/message/${channelId}`)}
      onLongPress={onDelete}
    />
  );
}
