import type { ReactNode } from 'react';
import { ActivityIndicator, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { inEnglish } from '@/data/translation';
import { translateNow } from '@/i18n';
import { Icon } from '../icon';
import { spacing, touch, type } from '../theme/theme';
import { Touch } from '../touch';
import type { RefreshProps } from './refresh-control';

interface BrowserRefreshProps extends RefreshProps {
  /** The scrolling view, which hands itself over with its own style. */
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** A browser can't pull a page down, so a button over the scrolling view does the same. */
export function RefreshControl({ palette, refreshing, onRefresh, children, style }: BrowserRefreshProps) {
  const color = palette.mutedForeground;
  const label = inEnglish('Refresh', translateNow('common.update'));
  return (
    <View style={[{ flex: 1, minHeight: 0 }, style]}>
      <Touch
        aria-label={label}
        busy={refreshing}
        onPress={() => onRefresh?.()}
        style={({ pressed }) => ({
          flexDirection: 'row',
          alignItems: 'center',
          justifyContent: 'center',
          gap: spacing.xs,
          minHeight: touch.min,
          marginBottom: -spacing.md,
          opacity: pressed ? 0.6 : 1,
        })}
      >
        {refreshing ? (
          <ActivityIndicator size={16} color={color} />
        ) : (
          <Icon name="refresh" size={16} color={color} />
        )}
        <Text style={[type.caption, { color }]}>{label}</Text>
      </Touch>
      {children}
    </View>
  );
}
