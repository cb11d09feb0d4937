import { Text, View } from 'react-native';
import { Icon } from './icon';
import { type Palette, spacing, tintOn, touch, type } from './theme';
import { Touch } from './touch';

interface TickRowProps {
  palette: Palette;
  label: string;
  detail?: string | null;
  ticked: boolean;
  /** Cuts the label to this many lines. */
  lines?: number;
  disabled?: boolean;
  onPress: () => void;
}

/** A choice that stands by itself, ticked with a tap anywhere on its row. */
export function TickRow(props: TickRowProps) {
  const { palette, label, detail, ticked, lines, disabled = false, onPress } = props;
  return (
    <Touch
      role="checkbox"
      aria-checked={ticked}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({
        flexDirection: 'row',
        alignItems: 'center',
        gap: spacing.md,
        minHeight: touch.min,
        paddingVertical: spacing.sm,
        opacity: pressed ? 0.7 : 1,
      })}
    >
      <View style={{ flex: 1, gap: 2 }}>
        <Text numberOfLines={lines} style={[type.body, { color: palette.foreground }]}>
          {label}
        </Text>
        {detail ? <Text style={[type.caption, { color: palette.mutedForeground }]}>{detail}</Text> : null}
      </View>
      <Icon
        name={ticked ? 'checkmark-circle' : 'ellipse-outline'}
        size={24}
        color={ticked ? tintOn(palette, palette.primary) : palette.mutedForeground}
      />
    </Touch>
  );
}
