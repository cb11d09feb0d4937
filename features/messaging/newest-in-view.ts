import { useLayoutEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/** A list or page that can be scrolled to its end. */
interface Scrollable {
  scrollToEnd: (options: { animated: boolean }) => void;
}

/** Somebody this close to the end reads the newest message. */
const NEAR = 40;

/**
 * Opens a conversation at its newest message and stays there as it grows. Who reads back stays where they are
 * until they write something themselves: then `showNewest` takes them along.
 */
export function useNewestInView<List extends Scrollable>(newestId: string | undefined) {
  const list = useRef<List>(null);
  const isAtEnd = useRef(true);
  const sizes = useRef('');
  const follow = () => {
    if (isAtEnd.current) list.current?.scrollToEnd({ animated: false });
  };
  // Where the oldest goes as the newest comes, the size stays the same.
  useLayoutEffect(() => {
    if (newestId && isAtEnd.current) list.current?.scrollToEnd({ animated: false });
  }, [newestId]);
  return {
    showNewest: () => {
      isAtEnd.current = true;
      follow();
    },
    scrolling: {
      ref: list,
      scrollEventThrottle: 16,
      onLayout: follow,
      onContentSizeChange: follow,
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
        const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
        const known = sizes.current;
        sizes.current = `${contentSize.height} in ${layoutMeasurement.height}`;
        // What grows or shrinks takes nobody away from the end: they have not moved.
        if (isAtEnd.current && sizes.current !== known) return follow();
        isAtEnd.current = contentSize.height - layoutMeasurement.height - contentOffset.y < NEAR;
      },
    },
  };
}
