import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { inkOn, type Palette, radius, spacing } from '@/ui';

interface CountBadgeProps {
  palette: Palette;
  count: number;
  /** What is above it shows as this number and a "+". */
  most: number;
  /** Where it lies on the icon. */
  style: StyleProp<ViewStyle>;
}

/** How much is unread, on the corner of an icon; the control around it tells the screen reader. */
export function CountBadge({ palette, count, most, style }: CountBadgeProps) {
  if (count === 0) return null;
  const { destructive, destructiveForeground } = palette;
  return (
    <View aria-hidden style={[styles.badge, { backgroundColor: destructive }, style]}>
      <Text
        allowFontScaling={false}
        style={[styles.count, { color: inkOn(destructive, destructiveForeground) }]}
      >
        {count > most ? `${most}+` : count}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    minWidth: 16,
    height: 16,
    paddingHorizontal: spacing.xs,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
  },
  count: { fontSize: 10, lineHeight: 16, fontWeight: '700' },
});
