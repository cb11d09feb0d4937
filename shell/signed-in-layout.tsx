import type { Href } from 'expo-router';
import { BottomTabBar, type BottomTabBarProps, Tabs } from 'expo-router/js-tabs';
import { type ReactNode, useContext } from 'react';
import { type ColorValue, Platform, StyleSheet, Text, View } from 'react-native';
import { enableScreens } from 'react-native-screens';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useUnreadChatCount } from '@/features/messaging/unread';
import { useEdgeInsets } from '@/platform/safe-area';
import { BottomIsClear, HeaderButton, Icon, type IconName, Loading, spacing, tintOn, usePalette } from '@/ui';
import { CountBadge } from './count-badge';
import { HeaderTools } from './header-tools';
import { SCREENS, splitNavigation } from './navigation';
import { headerTitleStyle } from './navigation-theme';
import { NothingToShow } from './nothing-to-show';
import { useTabPreference } from './tab-preference';
import { WhatsNewModal } from './whats-new';

// A browser would otherwise leave the tabs in the background open to its keyboard and to screen readers.
enableScreens();

const TAB_BAR_HEIGHT = 60;

/** The tab bar of the member's role and choice. Screens that are not on it still open by their path. */
export function SignedInLayout() {
  const palette = usePalette();
  const t = useT();
  const { membership } = useSession();
  const { chosen } = useTabPreference();
  const unreadChats = useUnreadChatCount();

  // Somebody else has just signed in, and who they are is being looked up.
  if (!membership) return <Loading palette={palette} />;
  const { tabs, more } = splitNavigation(membership.permissions, chosen);
  if (tabs.length === 0) return <NothingToShow />;

  const tint = tintOn(palette, palette.primary);
  const tabIcon =
    (name: IconName, unread = 0) =>
    ({ focused, size }: { focused: boolean; size: number }) => (
      <View>
        <Icon fixed name={name} color={focused ? tint : palette.mutedForeground} size={size} />
        <CountBadge palette={palette} count={unread} most={99} style={styles.badge} />
      </View>
    );
  const headerButton = (icon: IconName, label: string, href: Href) => (
    <HeaderButton icon={icon} label={label} href={href} color={palette.mutedForeground} />
  );
  // When every screen fits on the bar, More has no tab; settings, timesheets and support are still there.
  const wayToMore = more.length === 0 && headerButton('ellipsis-horizontal', t('mobile.job.more'), '/more');
  const headerRight = (own: ReactNode, last: ReactNode) => () => (
    <View style={styles.headerRight}>
      {own}
      <HeaderTools palette={palette} />
      {last}
    </View>
  );

  return (
    <>
      <Tabs
        // "Back" from a screen that was opened under More leads there, not to the first tab.
        backBehavior="history"
        screenLayout={({ children }) => <BottomIsClear value={true}>{children}</BottomIsClear>}
        tabBar={(bar) => <TabBar {...bar} />}
        screenOptions={{
          headerShadowVisible: false,
          headerRight: headerRight(null, wayToMore),
          headerRightContainerStyle: styles.headerEnd,
          headerTitleContainerStyle: styles.headerTitle,
          headerTitleStyle: headerTitleStyle(),
          tabBarInactiveTintColor: palette.mutedForeground,
          tabBarItemStyle: { justifyContent: 'center' },
          tabBarLabel: TabLabel,
        }}
      >
        {[...tabs, ...SCREENS.filter((screen) => !tabs.includes(screen))].map((screen) => {
          const label = t(screen.labelKey);
          const count = screen.route === 'chat' ? unreadChats : 0;
          return (
            <Tabs.Screen
              key={screen.route}
              name={screen.route}
              options={{
                title: label,
                tabBarIcon: tabIcon(screen.icon, count),
                ...(count > 0 && {
                  tabBarAccessibilityLabel: t('mobile.more.unreadLabel', { label, count }),
                }),
                ...(!tabs.includes(screen) && { href: null }),
                ...(screen.route === 'dashboard' && {
                  headerRight: headerRight(
                    headerButton('options-outline', t('mobile.widgets.title'), '/dashboard/customise'),
                    wayToMore,
                  ),
                }),
              }}
            />
          );
        })}
        <Tabs.Screen
          name="more"
          options={{
            title: t('mobile.job.more'),
            tabBarIcon: tabIcon('ellipsis-horizontal'),
            headerRight: headerRight(
              headerButton('options-outline', t('mobile.tabs.customise'), '/customise-tabs'),
              null,
            ),
            ...(more.length === 0 && { href: null }),
          }}
        />
        <Tabs.Screen name="customise-tabs" options={{ title: t('mobile.tabs.customise'), href: null }} />
      </Tabs>
      <WhatsNewModal />
    </>
  );
}

/** Has the system's buttons to clear only while none of the app's other bars stands below it. */
function TabBar(bar: BottomTabBarProps) {
  const edges = useEdgeInsets();
  const bottom = useContext(BottomIsClear) ? 0 : edges.bottom;
  return <BottomTabBar {...bar} insets={{ ...edges, bottom }} style={{ height: TAB_BAR_HEIGHT + bottom }} />;
}

/** Some languages need a long word for a short tab: it shrinks before it is cut. */
function TabLabel({ color, children }: { color: ColorValue; children: string }) {
  // A browser doesn't shrink text by itself.
  const fontSize = Platform.OS === 'web' ? Math.min(11, Math.max(9, 21 - children.length)) : 11;
  return (
    <Text
      numberOfLines={1}
      maxFontSizeMultiplier={1.2}
      adjustsFontSizeToFit
      minimumFontScale={0.75}
      style={[styles.label, { color, fontSize }]}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({
  headerRight: { flexDirection: 'row', paddingRight: spacing.xs },
  // A long title gives way to the buttons.
  headerEnd: { flexBasis: 'auto', flexShrink: 0 },
  headerTitle: { flexShrink: 1 },
  badge: { top: -3, left: 15 },
  // Wider than the item's content, whose sides are padded.
  label: { fontWeight: '500', maxWidth: '110%' },
});
