import { useIsFocused } from 'expo-router';
import { type ReactNode, useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { inEnglish } from '@/data/translation';
import { translateNow } from '@/i18n';
import { IconButton } from '../icon-button';
import type { Palette } from '../theme/theme';
import type { RefreshProps } from './refresh-control';

type Refresh = Pick<RefreshProps, 'refreshing' | 'onRefresh'>;

/** How the page in front is read again. */
let offered: Refresh | null = null;
const watchers = new Set<() => void>();

function offer(refresh: Refresh | null) {
  offered = refresh;
  for (const watcher of watchers) watcher();
}

function watch(watcher: () => void) {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

interface BrowserRefreshProps extends RefreshProps {
  /** The scrolling view, which hands itself over with its own style. */
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** A browser can't pull a page down, so a button in the header does the same. */
export function RefreshControl({ refreshing, onRefresh, children, style }: BrowserRefreshProps) {
  const isInFront = useIsFocused();
  const refresh = useEffectEvent(() => onRefresh?.());
  useEffect(() => {
    if (!isInFront) return;
    const own = { refreshing, onRefresh: () => refresh() };
    offer(own);
    return () => {
      if (offered === own) offer(null);
    };
  }, [isInFront, refreshing]);
  return <View style={[{ flex: 1, minHeight: 0 }, style]}>{children}</View>;
}

/** Stands in the header of a page that can be read again. */
export function HeaderRefresh({ palette }: { palette: Palette }) {
  const isInFront = useIsFocused();
  const refresh = useSyncExternalStore(watch, () => offered);
  if (!isInFront || !refresh) return null;
  return (
    <IconButton
      palette={palette}
      icon="refresh"
      label={inEnglish('Refresh', translateNow('common.update'))}
      busy={refresh.refreshing}
      onPress={() => refresh.onRefresh?.()}
    />
  );
}
