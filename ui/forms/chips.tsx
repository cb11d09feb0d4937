import { ScrollView, Text, View } from 'react-native';
import { accentEdge, controlEdge, type Palette, radius, spacing, touch, type } from '../theme/theme';
import { Touch } from '../touch';

export interface ChipOption {
  key: string;
  label: string;
}

interface ChipsProps {
  label: string;
  palette: Palette;
  options: readonly ChipOption[];
  /** The key of the chosen chip. */
  value: string | null;
  onChange: (key: string) => void;
}

export function Chips({ label, palette, options, value, onChange }: ChipsProps) {
  return (
    <View style={{ gap: 6 }}>
      <Text style={[type.label, { color: palette.foreground }]}>{label}</Text>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ gap: spacing.sm }}
      >
        {options.map((option) => (
          <Chip
            key={option.key}
            palette={palette}
            label={option.label}
            selected={option.key === value}
            onPress={() => onChange(option.key)}
          />
        ))}
      </ScrollView>
    </View>
  );
}

interface ChipProps {
  palette: Palette;
  label: string;
  /** For the screen reader, when the label alone doesn't say what a tap changes. */
  spoken?: string;
  selected: boolean;
  onPress: () => void;
}

export function Chip({ palette, label, spoken, selected, onPress }: ChipProps) {
  return (
    <Touch
      aria-label={spoken}
      selected={selected}
      hitSlop={spacing.xs}
      onPress={onPress}
      style={({ pressed }) => ({
        maxWidth: '100%',
        minHeight: touch.min - 8,
        justifyContent: 'center',
        paddingHorizontal: spacing.md,
        paddingVertical: spacing.xs,
        borderWidth: 1,
        borderRadius: radius.md,
        borderColor: selected ? accentEdge(palette) : controlEdge(palette),
        backgroundColor: selected ? palette.primary : palette.background,
        opacity: pressed ? 0.8 : 1,
      })}
    >
      <Text style={[type.label, { color: selected ? palette.primaryForeground : palette.foreground }]}>
        {label}
      </Text>
    </Touch>
  );
}
