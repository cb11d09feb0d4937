import { useRouter } from 'expo-router';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useMailCounts, useUnreadSupportCount } from '@/features/messaging/unread';
import { useMyVehicle } from '@/features/stock/my-van';
import {
  Card,
  Icon,
  type IconName,
  type Palette,
  radius,
  Screen,
  spacing,
  touch,
  type,
  usePalette,
} from '@/ui';
import { areasFor, type MoreEntry } from './more-areas';
import { NAV_GROUP_KEYS, NAV_GROUPS, splitNavigation } from './navigation';
import { useTabPreference } from './tab-preference';

/** Everything that the member may open and that has no place on the tab bar. */
export function MoreScreen() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const { membership } = useSession();
  const { chosen } = useTabPreference();
  const { data: van } = useMyVehicle();
  const { data: mail } = useMailCounts();
  const unread: Record<string, number> = { '/email': mail?.unread ?? 0, '/support': useUnreadSupportCount() };

  const permissions = membership?.permissions ?? [];
  const entries: MoreEntry[] = [
    ...splitNavigation(permissions, chosen).more.map((screen) => ({ ...screen, href: `/${screen.route}` })),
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
            <Row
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
        <Row
          palette={palette}
          icon="person-circle-outline"
          label={t('settings.title')}
          last
          onPress={() => router.navigate('/settings')}
        />
      </Card>
      {membership && (
        <Text style={[type.caption, { color: palette.mutedForeground, textAlign: 'center' }]}>
          Signed in as {[membership.fullName, membership.roleName].filter(Boolean).join(' · ')}
        </Text>
      )}
    </Screen>
  );
}

interface RowProps {
  icon: IconName;
  label: string;
  palette: Palette;
  badge?: number;
  /** The last row of a group has no line under it. */
  last?: boolean;
  onPress: () => void;
}

function Row({ icon, label, palette, badge = 0, last = false, onPress }: RowProps) {
  const t = useT();
  return (
    <Pressable
      role="button"
      aria-label={badge > 0 ? t('mobile.more.unreadLabel', { label, count: badge }) : label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        !last && { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: palette.border },
        pressed && { opacity: 0.7 },
      ]}
    >
      <Icon name={icon} size={22} color={palette.mutedForeground} />
      <Text style={[type.body, { flex: 1, color: palette.foreground }]}>{label}</Text>
      {badge > 0 && (
        <View style={[styles.badge, { backgroundColor: palette.primary }]}>
          <Text style={[type.label, { color: palette.primaryForeground }]}>{badge}</Text>
        </View>
      )}
      <Icon name="chevron-forward" size={18} color={palette.mutedForeground} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: touch.min,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
    outlineOffset: -2,
  },
  badge: { paddingHorizontal: spacing.sm, borderRadius: radius.pill },
});
