import { ActivityIndicator, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { inkOn } from './theme/color';
import { accentEdge, controlEdge, type Palette, radius, spacing, touch, type } from './theme/theme';
import { Touch } from './touch';

interface ButtonProps {
  label: string;
  onPress: () => void;
  palette: Palette;
  /** While its work runs the button shows a spinner and takes no further press. */
  busy?: boolean;
  disabled?: boolean;
  variant?: 'primary' | 'danger' | 'quiet';
  size?: 'default' | 'small';
  /** Only as wide as its words, at the start of the line. */
  inline?: boolean;
  style?: StyleProp<ViewStyle>;
}

function look(palette: Palette, variant: ButtonProps['variant']) {
  const { primary, primaryForeground, destructive, destructiveForeground } = palette;
  if (variant === 'primary') return { fill: primary, edge: accentEdge(palette), ink: primaryForeground };
  if (variant === 'danger')
    return { fill: destructive, edge: destructive, ink: inkOn(destructive, destructiveForeground) };
  return { fill: 'transparent', edge: controlEdge(palette), ink: palette.foreground };
}

export function Button({
  label,
  onPress,
  palette,
  busy = false,
  disabled = false,
  variant = 'primary',
  size = 'default',
  inline = false,
  style,
}: ButtonProps) {
  const { fill, edge, ink } = look(palette, variant);
  const off = disabled || busy;
  return (
    <Touch
      aria-label={label}
      busy={busy}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        {
          minHeight: touch.min,
          alignItems: 'center',
          justifyContent: 'center',
          paddingHorizontal: size === 'small' ? spacing.md : spacing.lg,
          paddingVertical: spacing.sm,
          borderWidth: 1,
          borderRadius: radius.sm,
          borderColor: edge,
          backgroundColor: fill,
          opacity: off ? 0.5 : pressed ? 0.85 : 1,
        },
        inline && { alignSelf: 'flex-start' },
        style,
      ]}
    >
      <Text style={[type.label, { color: ink, textAlign: 'center' }, busy && { opacity: 0 }]}>{label}</Text>
      {busy && (
        <View style={[StyleSheet.absoluteFill, { alignItems: 'center', justifyContent: 'center' }]}>
          <ActivityIndicator color={ink} />
        </View>
      )}
    </Touch>
  );
}
