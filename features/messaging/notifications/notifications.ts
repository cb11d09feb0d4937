import { useQuery } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';

/** Something that the service has told the member, in its own words. */
export interface InAppNotification {
  id: string;
  title: string;
  body: string | null;
  /** The web app's page that it is about; `notification-routes.ts` knows the app's own. */
  link: string | null;
  /** ISO 8601; null while it is unread. */
  readAt: string | null;
  createdAt: string;
}

const MOST = 100;

/** The newest notifications, the newest first. */
export function useNotifications() {
  const { session, membership } = useSession();
  const userId = session?.user.id;
  const businessId = membership?.businessId;
  return useQuery({
    queryKey: ['notifications', userId, businessId],
    queryFn: fetchNotifications,
    enabled: Boolean(userId && businessId),
  });
}

async function fetchNotifications(): Promise<InAppNotification[]> {
  const data = await supabase
    .from('notifications')
    .select('id, title, body, link, read_at, created_at')
    .order('created_at', { ascending: false })
    .order('id')
    .limit(MOST)
    .then(dataOf);
  return data.map((row) => ({
    id: row.id,
    title: row.title,
    body: row.body,
    link: row.link,
    readAt: row.read_at,
    createdAt: row.created_at,
  }));
}

export const isUnread = ({ readAt }: InAppNotification): boolean => readAt === null;

export const useUnreadNotificationCount = (): number => useNotifications().data?.filter(isUnread).length ?? 0;

const unread = () =>
  supabase.from('notifications').update({ read_at: new Date().toISOString() }).is('read_at', null);

export const useMarkNotificationRead = () =>
  useWrite({
    changes: 'notification',
    write: async (id: string) => {
      await unread().eq('id', id).then(dataOf);
    },
  });

/** Whatever came after the newest notification that the member has seen stays unread. */
export const useMarkAllNotificationsRead = () =>
  useWrite({
    changes: 'notification',
    write: async (newest: string) => {
      await unread().lte('created_at', newest).then(dataOf);
    },
  });
