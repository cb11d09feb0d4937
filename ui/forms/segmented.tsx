import { Text, View } from 'react-native';
import { accentEdge, controlEdge, type Palette, radius, spacing, touch, type } from '../theme/theme';
import { Touch } from '../touch';

const EDGE = 1;

interface SegmentedProps<Value extends string> {
  palette: Palette;
  /** Stands above the options, unless a heading already does. */
  label?: string;
  value: Value;
  options: readonly { value: Value; label: string }[];
  onChange: (value: Value) => void;
}

/** Two to a few options side by side. */
export function Segmented<Value extends string>({
  palette,
  label,
  value,
  options,
  onChange,
}: SegmentedProps<Value>) {
  // Many words, or a long one, don't fit into equal parts: each gets as much room as it needs, on two lines at worst.
  const isTight = options.some((option) => options.length > 3 || option.label.length * options.length > 29);
  const choices = (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: isTight ? 'wrap' : 'nowrap',
        overflow: 'hidden',
        borderWidth: EDGE,
        borderRadius: radius.sm,
        borderColor: controlEdge(palette),
      }}
    >
      {options.map((option) => {
        const selected = option.value === value;
        return (
          <Touch
            key={option.value || '__empty__'}
            selected={selected}
            onPress={() => onChange(option.value)}
            style={({ pressed }) => [
              {
                flexGrow: 1,
                flexShrink: 1,
                flexBasis: isTight ? 'auto' : 0,
                minHeight: touch.min,
                alignItems: 'center',
                justifyContent: 'center',
                paddingHorizontal: spacing.sm,
              },
              // Those at the edges hide below the frame. All four are as wide on every option, or a choice would
              // shift its words.
              { marginTop: -EDGE, marginLeft: -EDGE, borderWidth: EDGE, borderColor: 'transparent' },
              selected
                ? { backgroundColor: palette.primary, borderColor: accentEdge(palette) }
                : { borderTopColor: controlEdge(palette), borderLeftColor: controlEdge(palette) },
              pressed && !selected && { backgroundColor: palette.muted },
            ]}
          >
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit
              minimumFontScale={0.8}
              maxFontSizeMultiplier={1.5}
              style={[type.label, { color: selected ? palette.primaryForeground : palette.foreground }]}
            >
              {option.label}
            </Text>
          </Touch>
        );
      })}
    </View>
  );
  if (label === undefined) return choices;
  return (
    <View style={{ gap: 6 }}>
      <Text style={[type.label, { color: palette.foreground }]}>{label}</Text>
      {choices}
    </View>
  );
}
