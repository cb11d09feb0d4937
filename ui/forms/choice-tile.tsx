import { type LayoutChangeEvent, type StyleProp, Text, type ViewStyle } from 'react-native';
import { accentEdge, controlEdge, type Palette, radius, spacing, touch, type } from '../theme/theme';
import { Touch } from '../touch';

interface ChoiceTileProps {
  palette: Palette;
  label: string;
  /** A second, quieter line. */
  detail?: string;
  selected: boolean;
  style?: StyleProp<ViewStyle>;
  onPress: () => void;
  onLayout?: (event: LayoutChangeEvent) => void;
}

/** One of many choices that share out the width of their row. */
export function ChoiceTile({ palette, label, detail, selected, style, onPress, onLayout }: ChoiceTileProps) {
  const ink = selected ? palette.primaryForeground : palette.foreground;
  return (
    <Touch
      aria-label={detail ? `${label} ${detail}` : label}
      selected={selected}
      onPress={onPress}
      onLayout={onLayout}
      style={({ pressed }) => [
        {
          flexGrow: 1,
          minHeight: touch.min,
          alignItems: 'center',
          justifyContent: 'center',
          gap: 2,
          paddingVertical: spacing.sm,
          paddingHorizontal: spacing.xs,
          borderWidth: 1,
          borderRadius: radius.md,
          borderColor: selected ? accentEdge(palette) : controlEdge(palette),
          backgroundColor: selected ? palette.primary : palette.background,
          opacity: pressed ? 0.8 : 1,
        },
        style,
      ]}
    >
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.8}
        style={[type.label, { color: ink }]}
      >
        {label}
      </Text>
      {detail && (
        <Text style={[type.caption, { color: selected ? ink : palette.mutedForeground }]}>{detail}</Text>
      )}
    </Touch>
  );
}
