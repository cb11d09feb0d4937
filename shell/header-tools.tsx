import { StyleSheet, View } from 'react-native';
import { useT } from '@/data/translation';
import { useUnreadNotificationCount } from '@/features/messaging/unread';
import { HeaderButton, type Palette } from '@/ui';
import { CountBadge } from './count-badge';

/** What every tab offers at the right of its header. */
export function HeaderTools({ palette }: { palette: Palette }) {
  const t = useT();
  return (
    <View style={styles.tools}>
      <HeaderButton
        icon="search"
        label={t('common.lookup.open')}
        href="/lookup"
        color={palette.mutedForeground}
      />
      <NotificationBell palette={palette} />
    </View>
  );
}

export function NotificationBell({ palette }: { palette: Palette }) {
  const t = useT();
  const count = useUnreadNotificationCount();
  const unread = count > 0;
  return (
    <HeaderButton
      icon={unread ? 'notifications' : 'notifications-outline'}
      label={unread ? t('mobile.nav.notificationsUnread', { count }) : t('settings.notifications.title')}
      href="/notifications"
      color={unread ? palette.foreground : palette.mutedForeground}
    >
      <CountBadge palette={palette} count={count} most={9} style={styles.badge} />
    </HeaderButton>
  );
}

const styles = StyleSheet.create({
  tools: { flexDirection: 'row' },
  badge: { top: 6, left: 25 },
});
