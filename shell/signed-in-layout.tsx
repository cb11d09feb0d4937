import type { Href } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import type { ReactNode } from 'react';
import { enableScreens } from 'react-native-screens';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useUnreadChatCount } from '@/features/messaging/unread';
import { BottomIsClear, HeaderButton, type IconName, Loading, usePalette } from '@/ui';
import { HeaderBar } from './header-bar';
import { HeaderTools } from './header-tools';
import { SCREENS, splitNavigation } from './navigation';
import { NothingToShow } from './nothing-to-show';
import { type Tab, TabBar } from './tab-bar';
import { useTabPreference } from './tab-preference';
import { WhatsNewModal } from './whats-new';

// A browser would otherwise leave the tabs in the background open to its keyboard and to screen readers.
enableScreens();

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

  // When every screen fits on the bar, More has no tab; settings, timesheets and support are still there.
  const hasMore = more.length > 0;
  const moreLabel = t('mobile.job.more');
  const onBar: Tab[] = tabs.map(({ route, icon, labelKey }) => ({
    route,
    icon,
    label: t(labelKey),
    unread: route === 'chat' ? unreadChats : 0,
  }));
  if (hasMore) onBar.push({ route: 'more', icon: 'ellipsis-horizontal', label: moreLabel });

  const headerButton = (icon: IconName, label: string, href: Href) => (
    <HeaderButton icon={icon} label={label} href={href} color={palette.mutedForeground} />
  );
  const wayToMore = !hasMore && headerButton('ellipsis-horizontal', moreLabel, '/more');
  const header =
    (title: string, own: ReactNode = null, last: ReactNode = wayToMore) =>
    () => (
      <HeaderBar palette={palette} title={title}>
        {own}
        <HeaderTools palette={palette} />
        {last}
      </HeaderBar>
    );
  const customise = t('mobile.tabs.customise');

  return (
    <>
      <Tabs
        // "Back" from a screen that was opened under More leads there, not to the first tab.
        backBehavior="history"
        screenLayout={({ children }) => <BottomIsClear value={true}>{children}</BottomIsClear>}
        tabBar={(bar) => <TabBar {...bar} palette={palette} tabs={onBar} />}
      >
        {[...tabs, ...SCREENS.filter((screen) => !tabs.includes(screen))].map(({ route, labelKey }) => (
          <Tabs.Screen
            key={route}
            name={route}
            options={{
              title: t(labelKey),
              header: header(
                t(labelKey),
                route === 'dashboard' &&
                  headerButton('options-outline', t('mobile.widgets.title'), '/dashboard/customise'),
              ),
            }}
          />
        ))}
        <Tabs.Screen
          name="more"
          options={{
            title: moreLabel,
            header: header(moreLabel, headerButton('options-outline', customise, '/customise-tabs'), null),
          }}
        />
        <Tabs.Screen name="customise-tabs" options={{ title: customise, header: header(customise) }} />
      </Tabs>
      <WhatsNewModal />
    </>
  );
}
