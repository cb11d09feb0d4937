import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { IconName } from '@/platform/icon';
import { Icon } from './icon';
import { controlEdge, type Palette, radius, touch } from './theme/theme';
import { Touch } from './touch';

interface IconButtonProps {
  palette: Palette;
  icon: IconName;
  /** Says what it does. */
  label: string;
  color?: string;
  size?: number;
  /** With an outline, for a button that stands beside a text. */
  framed?: boolean;
  busy?: boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Lies over the picture. */
  children?: ReactNode;
  onPress: () => void;
}

/** A picture to press, as large as a finger needs. */
export function IconButton(props: IconButtonProps) {
  const { palette, icon, label, size = 22, framed = false, busy = false, disabled = false } = props;
  const { color = palette.mutedForeground, style, children, onPress } = props;
  return (
    <Touch
      aria-label={label}
      busy={busy}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        {
          width: touch.min,
          height: touch.min,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: radius.md,
          opacity: busy || disabled ? 0.3 : pressed ? 0.6 : 1,
        },
        framed && { borderWidth: 1, borderColor: controlEdge(palette) },
        style,
      ]}
    >
      <Icon name={icon} size={size} color={color} />
      {children}
    </Touch>
  );
}
