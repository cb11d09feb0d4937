/*
 * Lays out one pressable row: an optional icon, a label with an optional second line, an unread
 * count and a chevron. The row holds no state; the caller says what a press does and which row is
 * the last of its group.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import type { IconName } from '@/platform/icon';
import { Icon } from './icon';
import { type Palette, radius, spacing, touch, type } from './theme/theme';
import { Touch } from './touch';

/**
 * Only the label and the press handler are needed besides the palette. A detail that is null or
 * empty leaves no gap, and a badge of 0 isn't drawn.
 */
interface NavRowProps {
  palette: Palette;
  icon?: IconName;
  label: string;
  /** A quieter line below. */
  detail?: string | null;
  /** How much waits there unread. */
  badge?: number;
  /** The last row of a group has no line under it. */
  last?: boolean;
  onPress: () => void;
}

/** A row of a card that leads to another page. */
export function NavRow({ palette, icon, label, detail, badge = 0, last = false, onPress }: NavRowProps) {
  const t = useT();
  // With a badge, the spoken label joins the name and the count, as a bare number would say
  // little. Without one it stays undefined, and the row's own text names it.
  return (
    <Touch
      aria-label={badge > 0 ? t('mobile.more.unreadLabel', { label, count: badge }) : undefined}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        !last && { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: palette.border },
        pressed && { opacity: 0.7 },
      ]}
    >
      {icon && <Icon name={icon} size={22} color={palette.mutedForeground} />}
      <View style={{ flex: 1, gap: 2 }}>
        <Text style={[type.body, { color: palette.foreground }]}>{label}</Text>
        {detail ? <Text style={[type.caption, { color: palette.mutedForeground }]}>{detail}</Text> : null}
      </View>
      {badge > 0 && (
        <View style={[styles.badge, { backgroundColor: palette.primary }]}>
          <Text style={[type.label, { color: palette.primaryForeground }]}>{badge}</Text>
        </View>
      )}
      <Icon name="chevron-forward" size={18} color={palette.mutedForeground} />
    </Touch>
  );
}

/**
 * The minimum height keeps a row without a detail large enough to touch, while longer text can
 * still make it grow.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: touch.min,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
  },
  badge: { paddingHorizontal: spacing.sm, borderRadius: radius.pill },
});
