import { StyleSheet, Text, View } from 'react-native';
import { hexToRgba } from './color';
import { type Palette, spacing, textIsLarge, textOnWash, tintOn } from './theme';

interface TagProps {
  palette: Palette;
  label: string;
  /** Any colour that the business has chosen; quiet without one. */
  color?: string | null;
  /** Says more than there is room for. */
  spoken?: string;
}

/** A word in a colour of the business's own. What the app itself has to say stands in a `Badge`. */
export function Tag({ palette, label, color, spoken }: TagProps) {
  const ink = color ? tintOn(palette, textOnWash(color, palette)) : palette.mutedForeground;
  return (
    <View
      aria-label={spoken}
      style={[
        styles.tag,
        {
          maxWidth: textIsLarge() ? 280 : 140,
          borderColor: hexToRgba(color, 0.4) ?? palette.border,
          backgroundColor: hexToRgba(color, 0.15) ?? 'transparent',
        },
      ]}
    >
      <Text numberOfLines={1} style={[styles.label, { color: ink }]}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tag: { paddingHorizontal: spacing.sm, paddingVertical: 2, borderWidth: 1, borderRadius: 4 },
  label: { fontSize: 12, fontWeight: '500' },
});
