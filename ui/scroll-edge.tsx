import { useRef, useState } from 'react';
import { Animated, type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet } from 'react-native';
import type { Palette } from './theme/theme';

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

/** A hairline over a scrolling view, there once its content has moved under what stands above it. */
export function useScrollEdge(palette: Palette) {
  const [shown] = useState(() => new Animated.Value(0));
  const moved = useRef(false);
  return {
    edge: (
      <Animated.View aria-hidden style={[styles.edge, { backgroundColor: palette.border, opacity: shown }]} />
    ),
    // Not by drawing anew: a long list would do so in the middle of its first scroll.
    onScroll({ nativeEvent }: ScrollEvent) {
      const isMoved = nativeEvent.contentOffset.y > 0;
      if (isMoved !== moved.current) shown.setValue(isMoved ? 1 : 0);
      moved.current = isMoved;
    },
  };
}

const styles = StyleSheet.create({
  edge: {
    height: StyleSheet.hairlineWidth,
    // Takes no room from the view below, and lies on it.
    marginBottom: -StyleSheet.hairlineWidth,
    zIndex: 1,
    pointerEvents: 'none',
  },
});
