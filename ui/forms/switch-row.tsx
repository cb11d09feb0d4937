import { useEffect, useState } from 'react';
import { Animated, Platform, Text, View } from 'react-native';
import { useReducedMotion } from '@/platform/reduced-motion';
import { accentEdge, type Palette, radius, spacing, switchColors, touch, type } from '../theme/theme';
import { Touch } from '../touch';

interface SwitchRowProps {
  palette: Palette;
  label: string;
  hint?: string;
  /** Says more than the label to who can't see what stands around it. */
  spoken?: string;
  value: boolean;
  disabled?: boolean;
  onChange: (on: boolean) => void;
}

/** A choice of on or off. The whole row switches: a gloved finger need not find the knob. */
export function SwitchRow(props: SwitchRowProps) {
  const { palette, label, hint, spoken = label, value, disabled = false, onChange } = props;
  return (
    <Touch
      role="switch"
      aria-label={spoken}
      accessibilityHint={hint}
      aria-checked={value}
      disabled={disabled}
      onPress={() => onChange(!value)}
      style={({ pressed }) => ({
        flexDirection: 'row',
        alignItems: 'center',
        gap: spacing.md,
        minHeight: touch.min,
        opacity: disabled ? 0.5 : pressed ? 0.85 : 1,
      })}
    >
      <View style={{ flex: 1, gap: 2 }}>
        <Text style={[type.body, { color: palette.foreground }]}>{label}</Text>
        {hint ? <Text style={[type.caption, { color: palette.mutedForeground }]}>{hint}</Text> : null}
      </View>
      <Knob palette={palette} on={value} />
    </Touch>
  );
}

const KNOB = 20;
const WAY = 20;

function Knob({ palette, on }: { palette: Palette; on: boolean }) {
  const { trackColor, thumbColor } = switchColors(palette, on);
  const reduced = useReducedMotion();
  const [place] = useState(() => new Animated.Value(on ? WAY : 0));
  useEffect(() => {
    const toValue = on ? WAY : 0;
    const duration = reduced ? 0 : 140;
    Animated.timing(place, { toValue, duration, useNativeDriver: Platform.OS !== 'web' }).start();
  }, [place, on, reduced]);
  return (
    <View
      style={{
        width: KNOB + WAY + 12,
        padding: 4,
        borderWidth: 2,
        borderRadius: radius.pill,
        borderColor: on ? accentEdge(palette) : palette.mutedForeground,
        backgroundColor: on ? trackColor.true : trackColor.false,
      }}
    >
      <Animated.View
        style={{
          width: KNOB,
          height: KNOB,
          borderRadius: radius.pill,
          backgroundColor: thumbColor,
          transform: [{ translateX: place }],
        }}
      />
    </View>
  );
}
