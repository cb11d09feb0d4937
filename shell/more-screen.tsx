import { useRouter } from 'expo-router';
import { Text } from 'react-native';
import { useSession } from '@/data/session';
import { inEnglish, useT } from '@/data/translation';
import { useMailCounts, useUnreadChatCount, useUnreadSupportCount } from '@/features/messaging/unread';
import { useMyRoleName } from '@/features/settings/my-profile';
import { useMyVehicle } from '@/features/stock/vehicles/vehicle-record';
import { Card, NavRow, Screen, type, usePalette } from '@/ui';
import { areasFor, type MoreEntry } from './more-areas';
import { NAV_GROUP_KEYS, NAV_GROUPS, splitNavigation } from './navigation';
import { useTabPreference } from './tab-preference';

/** Everything that the member may open and that has no place on the tab bar. */
export function MoreScreen() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const { membership } = useSession();
  const roleName = useMyRoleName();
  const { chosen } = useTabPreference();
  const { data: van } = useMyVehicle();
  const { data: mail } = useMailCounts();
  const unread: Record<string, number> = {
    '/chat': useUnreadChatCount(),
    '/email': mail?.unread ?? 0,
    '/support': useUnreadSupportCount(),
  };

  const permissions = membership?.permissions ?? [];
  const entries: MoreEntry[] = [
    ...splitNavigation(permissions, chosen).more.map((screen) => ({
      ...screen,
      href: `/${screen.route}` as const,
    })),
    ...(van
      ? [{ href: `/vehicles/${van.id}`, group: 'Work', icon: 'car-outline', labelKey: 'nav.myVan' } as const]
      : []),
    ...areasFor(permissions),
  ];
  const groups = NAV_GROUPS.map((group) => ({
    group,
    rows: entries.filter((entry) => entry.group === group),
  })).filter(({ rows }) => rows.length > 0);

  return (
    <Screen palette={palette} scroll>
      {groups.map(({ group, rows }) => (
        <Card key={group} palette={palette} title={t(NAV_GROUP_KEYS[group])} rows>
          {rows.map(({ href, icon, labelKey }, index) => (
            <NavRow
              key={href}
              palette={palette}
              icon={icon}
              label={t(labelKey)}
              badge={unread[href]}
              last={index === rows.length - 1}
              onPress={() => router.navigate(href)}
            />
          ))}
        </Card>
      ))}
      <Card palette={palette} title={t('mobile.more.you')} rows>
        <NavRow
          palette={palette}
          icon="person-circle-outline"
          label={t('settings.title')}
          last
          onPress={() => router.navigate('/settings')}
        />
      </Card>
      {membership && (
        <Text style={[type.caption, { color: palette.mutedForeground, textAlign: 'center' }]}>
          {inEnglish('Signed in as ', '')}
          {[membership.fullName, roleName].filter(Boolean).join(' · ')}
        </Text>
      )}
    </Screen>
  );
}
