import {
  Platform,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { useThumb } from './thumb';

/** Shows on every surface, light or dark, and on every accent. */
const WASH = 'rgba(128, 128, 128, 0.3)';
const ripple = { color: WASH, foreground: true };

const pressedLook: ViewStyle | null =
  Platform.OS === 'web' ? { boxShadow: `inset 0 0 0 999px ${WASH}` } : null;

// The ripple would run over round corners; a ring outside a row would be cut off by its card.
const { frame } = StyleSheet.create({
  frame: Platform.OS === 'web' ? { outlineOffset: -2 } : { overflow: 'hidden' },
});

/** How a browser says that a button is the chosen one; tabs and the phone say it by the name that fits everywhere. */
const chosen = (role: PressableProps['role'], selected: boolean | undefined) =>
  Platform.OS === 'web' && role !== 'tab' ? { 'aria-pressed': selected } : { 'aria-selected': selected };

export interface TouchProps
  extends Omit<PressableProps, 'ref' | 'style' | 'aria-selected' | 'aria-busy' | 'aria-disabled'> {
  /** Given, the screen reader tells whether this is the chosen one. */
  selected?: boolean;
  /** While its work runs it takes no further press. */
  busy?: boolean;
  /** Shows no press: for what is nothing to see, like the page behind a sheet. */
  unseen?: boolean;
  style?: StyleProp<ViewStyle> | ((state: { pressed: boolean }) => StyleProp<ViewStyle>);
}

/**
 * Under everything that can be pressed: it answers the finger, has a ring for the keyboard, says its state and
 * ignores a tap that was meant for what lay there a moment ago.
 */
export function Touch({
  role = 'button',
  selected,
  busy = false,
  unseen = false,
  disabled = false,
  style,
  onPress,
  onLongPress,
  ...props
}: TouchProps) {
  const { ref, isMeant } = useThumb(props['aria-label']);
  const off = busy || disabled;
  return (
    <Pressable
      android_ripple={unseen ? undefined : ripple}
      {...props}
      {...chosen(role, selected)}
      ref={ref}
      role={role}
      aria-busy={busy || undefined}
      aria-disabled={off || undefined}
      disabled={off}
      onPress={onPress && ((event) => isMeant(event) && onPress(event))}
      onLongPress={onLongPress && ((event) => isMeant(event) && onLongPress(event))}
      style={({ pressed }) => [
        frame,
        typeof style === 'function' ? style({ pressed }) : style,
        pressed && !unseen && pressedLook,
      ]}
    />
  );
}
