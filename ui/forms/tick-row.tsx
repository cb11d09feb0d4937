import { Text, View } from 'react-native';
import { Icon } from '../icon';
import { type Palette, spacing, tintOn, touch, type } from '../theme/theme';
import { Touch } from '../touch';

const ICONS = {
  checkbox: { on: 'checkmark-circle', off: 'ellipse-outline' },
  radio: { on: 'radio-button-on', off: 'radio-button-off' },
} as const;

interface TickRowProps {
  palette: Palette;
  /** Of several radios only one is ticked. */
  role?: keyof typeof ICONS;
  label: string;
  detail?: string | null;
  ticked: boolean;
  /** Cuts the label to this many lines. */
  lines?: number;
  disabled?: boolean;
  onPress: () => void;
}

/** A choice that is ticked with a tap anywhere on its row. */
export function TickRow(props: TickRowProps) {
  const { palette, role = 'checkbox', label, detail, ticked, lines, disabled = false, onPress } = props;
  return (
    <Touch
      role={role}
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
        name={ICONS[role][ticked ? 'on' : 'off']}
        size={24}
        color={ticked ? tintOn(palette, palette.primary) : palette.mutedForeground}
      />
    </Touch>
  );
}
