import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { hexToRgba, Icon, radius, spacing, Touch, touch, type } from '@/ui';

interface PhotoChipProps {
  name: string;
  /** The colour of what is written around it. */
  ink: string;
  /** Stands at its end. */
  children?: ReactNode;
  onPress?: () => void;
}

/** A photo by its name. */
export function PhotoChip({ name, ink, children, onPress }: PhotoChipProps) {
  const content = (
    <>
      <Icon name="image-outline" size={20} color={ink} />
      <Text numberOfLines={1} style={[type.label, { flexShrink: 1, color: ink }]}>
        {name}
      </Text>
      {children}
    </>
  );
  const look = [styles.chip, { backgroundColor: hexToRgba(ink, 0.12) ?? undefined }];
  if (!onPress) return <View style={look}>{content}</View>;
  return (
    <Touch onPress={onPress} style={look}>
      {content}
    </Touch>
  );
}

const styles = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    maxWidth: '100%',
    minHeight: touch.min,
    paddingHorizontal: spacing.md,
    borderRadius: radius.md,
  },
});
