import { Stack, useRouter } from 'expo-router';
import { useBusinessTimezone } from '@/data/business-settings';
import { useT } from '@/data/translation';
import {
  Badge,
  EmptyState,
  Fab,
  formatDateTime,
  List,
  ListRow,
  type Palette,
  ReadPage,
  usePalette,
  usePullToRefresh,
} from '@/ui';
import { oneLine } from '../one-line';
import { StatusBadge } from './status-badge';
import { type SupportThread, useSupportThreads, writerOf } from './support-threads';

/** What the business has asked the service's own staff. */
export function SupportScreen() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const threads = useSupportThreads();
  const pull = usePullToRefresh(threads);
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('support.title') }} />
      <ReadPage palette={palette} read={threads} couldNotLoad={t('mobile.supportList.loadError')}>
        {(tickets) => (
          <>
            <List
              palette={palette}
              fab
              data={tickets}
              keyExtractor={(ticket) => ticket.id}
              renderItem={({ item, index }) => (
                <TicketRow palette={palette} ticket={item} last={index === tickets.length - 1} />
              )}
              {...pull}
              ListEmptyComponent={
                <EmptyState
                  palette={palette}
                  title={t('mobile.supportList.empty')}
                  body={t('mobile.supportList.emptyHint')}
                />
              }
            />
            <Fab
              palette={palette}
              label={t('support.newTicket')}
              onPress={() => router.navigate('/support/new')}
            />
          </>
        )}
      </ReadPage>
    </>
  );
}

interface TicketRowProps {
  palette: Palette;
  ticket: SupportThread;
  last: boolean;
}

function TicketRow({ palette, ticket, last: isLast }: TicketRowProps) {
  const t = useT();
  const router = useRouter();
  const timeZone = useBusinessTimezone();
  const { id, subject, isOpen, createdAt, last, unread } = ticket;
  return (
    <ListRow
      palette={palette}
      title={subject}
      subtitle={
        last
          ? t('mobile.supportList.preview', { who: writerOf(t, last), body: oneLine(last.body) })
          : t('chat.layout.noMessagesYetPreview')
      }
      meta={formatDateTime(last?.at ?? createdAt, { timeZone })}
      trailing={
        <>
          {unread > 0 && (
            <Badge
              palette={palette}
              tone="success"
              label={t('mobile.supportList.unreadCount', { count: unread })}
            />
          )}
          <StatusBadge palette={palette} isOpen={isOpen} />
        </>
      }
      last={isLast}
      onPress={() => router.navigate(`/support/${id}`)}
    />
  );
}
