import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { Animated, Platform, Text, View } from 'react-native';
import { useReducedMotion } from '@/platform/reduced-motion';
import { useEdgeInsets } from '@/platform/safe-area';
import { inkOn } from './theme/color';
import { column, elevation, type Palette, radius, spacing, type } from './theme/theme';
import { usePalette } from './theme/theme-choice';
import { Touch } from './touch';

export interface ToastMessage {
  title: string;
  description?: string;
  variant?: 'success' | 'warning' | 'error' | 'neutral';
}

interface Toasts {
  /** Gives what takes the message away before its time. */
  showToast: (message: ToastMessage) => () => void;
}

const LIFETIME_MS = 6000;

const ToastContext = createContext<Toasts | null>(null);

export function useToast(): Toasts {
  const toasts = useContext(ToastContext);
  if (!toasts) throw new Error('useToast must be used inside <ToastProvider>');
  return toasts;
}

/** Short messages that drop in at the top of the screen and go away by themselves. */
export function ToastProvider({ children }: { children: ReactNode }) {
  const palette = usePalette();
  const { top } = useEdgeInsets();
  const nextId = useRef(0);
  const [shown, setShown] = useState<(ToastMessage & { id: number })[]>([]);

  const timers = useRef(new Set<ReturnType<typeof setTimeout>>());
  useEffect(() => () => timers.current.forEach(clearTimeout), []);
  const remove = (id: number) => setShown((toasts) => toasts.filter((toast) => toast.id !== id));
  const [toasts] = useState<Toasts>(() => ({
    showToast(message) {
      const id = nextId.current++;
      setShown((others) => [...others, { ...message, id }]);
      const timer = setTimeout(() => {
        timers.current.delete(timer);
        remove(id);
      }, LIFETIME_MS);
      timers.current.add(timer);
      return () => remove(id);
    },
  }));

  return (
    <ToastContext value={toasts}>
      {children}
      <View
        aria-live="polite"
        style={{
          position: 'absolute',
          top: spacing.lg + top,
          left: spacing.lg,
          right: spacing.lg,
          gap: spacing.sm,
          pointerEvents: 'box-none',
        }}
      >
        {shown.map((toast) => (
          <Toast key={toast.id} palette={palette} message={toast} onPress={() => remove(toast.id)} />
        ))}
      </View>
    </ToastContext>
  );
}

function colorsOf(palette: Palette, variant: ToastMessage['variant']) {
  if (variant === 'success') return { fill: palette.success, ink: palette.successForeground };
  if (variant === 'warning') return { fill: palette.warning, ink: palette.warningForeground };
  if (variant === 'error') return { fill: palette.destructive, ink: palette.destructiveForeground };
  return { fill: palette.foreground, ink: palette.background };
}

interface ToastProps {
  palette: Palette;
  message: ToastMessage;
  onPress: () => void;
}

function Toast({ palette, message: { title, description, variant }, onPress }: ToastProps) {
  const { fill, ink } = colorsOf(palette, variant);
  const color = inkOn(fill, ink);
  const reduced = useReducedMotion();
  const [entrance] = useState(() => new Animated.Value(reduced ? 1 : 0));
  const drop = entrance.interpolate({ inputRange: [0, 1], outputRange: [-24, 0] });

  useEffect(() => {
    const useNativeDriver = Platform.OS !== 'web';
    Animated.spring(entrance, { toValue: 1, damping: 18, stiffness: 180, useNativeDriver }).start();
  }, [entrance]);

  return (
    <Animated.View
      style={[
        elevation(palette, 'overlay'),
        column,
        {
          overflow: 'hidden',
          borderRadius: radius.md,
          backgroundColor: fill,
          opacity: entrance,
          transform: [{ translateY: drop }],
        },
      ]}
    >
      <Touch onPress={onPress} style={{ gap: 2, padding: spacing.md }}>
        <Text style={[type.label, { color }]}>{title}</Text>
        {description ? <Text style={[type.caption, { color }]}>{description}</Text> : null}
      </Touch>
    </Animated.View>
  );
}
