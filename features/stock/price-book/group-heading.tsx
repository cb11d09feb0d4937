import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { headingLevel, Icon, type Palette, spacing, Touch, touch, type } from '@/ui';
import type { PriceBookType } from './price-book';

const GROUP_KEYS = {
  material: 'common.lineItems.materialsGroup',
  product: 'common.lineItems.productsGroup',
  service: 'common.lineItems.servicesGroup',
  bundle: 'common.lineItems.bundlesGroup',
} as const;

interface GroupHeadingProps {
  palette: Palette;
  type: PriceBookType;
  /** How many there are, or at least. */
  count: string;
  open: boolean;
  /** Absent while the group can't be folded. */
  onPress?: () => void;
}

export function GroupHeading({ palette, type: kind, count, open, onPress }: GroupHeadingProps) {
  const t = useT();
  const group = t(GROUP_KEYS[kind]);
  const content = (
    <>
      <Text
        {...(onPress ? null : headingLevel(2))}
        style={[type.heading, styles.name, { color: palette.foreground }]}
      >
        {group}
      </Text>
      <Text style={[type.label, { color: palette.mutedForeground }]}>{count}</Text>
      {onPress && (
        <Icon name={open ? 'chevron-up' : 'chevron-down'} size={18} color={palette.mutedForeground} />
      )}
    </>
  );
  const look = [styles.heading, { borderBottomColor: palette.border, backgroundColor: palette.card }];
  if (!onPress) return <View style={look}>{content}</View>;
  return (
    <Touch
      aria-label={t('mobile.priceBook.groupLabel', { group, count })}
      aria-expanded={open}
      onPress={onPress}
      style={({ pressed }) => [look, pressed && { backgroundColor: palette.muted }]}
    >
      {content}
    </Touch>
  );
}

const styles = StyleSheet.create({
  heading: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: touch.min,
    paddingHorizontal: spacing.lg,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  name: { flex: 1 },
});
