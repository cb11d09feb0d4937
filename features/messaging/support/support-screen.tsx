import { Stack, useRouter } from 'expo-router';
import { useBusinessTimezone } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { Badge, formatDateTime, ListRow, type Palette, usePalette } from '@/ui';
import { oneLine } from '../one-line';
import { WholeList } from '../whole-list';
import { StatusBadge } from './status-badge';
import { type SupportThread, useSupportThreads, writerOf } from './support-threads';

/** What the business has asked the service's own staff. */
export function SupportScreen() {
  const palette = usePalette();
  const t = useT();
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('support.title') }} />
      <WholeList
        palette={palette}
        read={useSupportThreads()}
        couldNotLoad={t('mobile.supportList.loadError')}
        idOf={({ id }) => id}
        row={(ticket, isLast) => <TicketRow palette={palette} ticket={ticket} last={isLast} />}
        empty={{ title: t('mobile.supportList.empty'), body: t('mobile.supportList.emptyHint') }}
        add={{ href: '/support/new', label: t('support.newTicket') }}
      />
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
