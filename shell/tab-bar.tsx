import type { BottomTabBarProps } from 'expo-router/js-tabs';
import { useContext, useState } from 'react';
import { Platform, StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useEdgeInsets } from '@/platform/safe-area';
import { BottomIsClear, Icon, type IconName, type Palette, Touch, tintOn } from '@/ui';
import { RowGround, type RowPlaces } from '@/ui/thumb';
import { CountBadge } from './count-badge';

const HEIGHT = 60;

export interface Tab {
  route: string;
  icon: IconName;
  label: string;
  unread?: number;
}

interface TabBarProps extends BottomTabBarProps {
  palette: Palette;
  tabs: Tab[];
}

/** Below all tabs. The router's own bar would draw itself anew, twice, whenever a page opens over it. */
export function TabBar({ palette, tabs, state, emitter, navigateToTab }: TabBarProps) {
  const edges = useEdgeInsets();
  // It has the system's buttons to clear only while none of the app's other bars stands below it.
  const bottom = useContext(BottomIsClear) ? 0 : edges.bottom;
  const open = state.routes[state.index];
  const hasTab = tabs.some(({ route }) => route === open?.name);
  const [places] = useState<RowPlaces>(() => new Map());
  const press = ({ route }: Tab) => {
    const target = state.routes.find(({ name }) => name === route)?.key;
    if (!target) return;
    const { defaultPrevented } = emitter.emit({ type: 'tabPress', target, canPreventDefault: true });
    if (target !== open?.key && !defaultPrevented) navigateToTab(target);
  };
  const colors = { backgroundColor: palette.background, borderColor: palette.border };
  return (
    <View role="tablist" style={[styles.bar, colors, { height: HEIGHT + bottom, paddingBottom: bottom }]}>
      {tabs.map((tab, index) => (
        // The member's own bar may arrive while a thumb is on its way to the usual one.
        <RowGround key={tab.route} id={tab.route} index={index} places={places}>
          <TabButton
            palette={palette}
            {...tab}
            isOpen={tab.route === (hasTab ? open?.name : 'more')}
            onPress={() => press(tab)}
          />
        </RowGround>
      ))}
    </View>
  );
}

interface TabButtonProps extends Tab {
  palette: Palette;
  isOpen: boolean;
  onPress: () => void;
}

function TabButton({ palette, icon, label, unread = 0, isOpen, onPress }: TabButtonProps) {
  const t = useT();
  const color = isOpen ? tintOn(palette, palette.primary) : palette.mutedForeground;
  // Some languages need a long word for a short tab: it shrinks before it is cut. A browser doesn't do so by itself.
  const fontSize = Platform.OS === 'web' ? Math.min(11, Math.max(9, 22 - label.length)) : 11;
  return (
    <Touch
      role="tab"
      selected={isOpen}
      aria-label={unread > 0 ? t('mobile.more.unreadLabel', { label, count: unread }) : undefined}
      android_ripple={{ borderless: true }}
      onPress={onPress}
      style={styles.tab}
    >
      <View style={styles.icon}>
        <Icon fixed name={icon} color={color} size={25} />
        <CountBadge palette={palette} count={unread} most={99} style={styles.badge} />
      </View>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={1.2}
        adjustsFontSizeToFit
        minimumFontScale={0.75}
        style={[styles.label, { color, fontSize }]}
      >
        {label}
      </Text>
    </Touch>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth, elevation: 8 },
  tab: { flex: 1, alignItems: 'center', paddingTop: 5, paddingHorizontal: 2 },
  icon: { marginVertical: 1.5 },
  badge: { top: -3, left: 15 },
  label: { fontWeight: '500' },
});
