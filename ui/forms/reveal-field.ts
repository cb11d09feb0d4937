import { useRef } from 'react';
import { type HostInstance, type ScrollViewInstance, type ScrollViewProps, TextInput } from 'react-native';

const SPACE_ABOVE = 16;

/**
 * Lets a scrolling page bring the field in focus to its top when the keyboard takes its lower part, so that
 * the button under the field stays in reach. A browser scrolls to the field by itself.
 */
export function useFieldReveal(): ScrollViewProps {
  const scrollView = useRef<ScrollViewInstance>(null);
  const offset = useRef(0);
  return {
    scrollViewRef: scrollView,
    scrollEventThrottle: 16,
    // A browser would take this scrolling for a drag, and the member may look something up while they write.
    keyboardDismissMode: 'none',
    onScroll: ({ nativeEvent }) => {
      offset.current = nativeEvent.contentOffset.y;
    },
    onLayout: () =>
      revealInScroll(scrollView.current, TextInput.State.currentlyFocusedInput?.(), offset.current),
  };
}

function revealInScroll(
  scrollView: ScrollViewInstance | null,
  field: HostInstance | undefined,
  offset: number,
) {
  scrollView?.measureInWindow((_x, top) => {
    field?.measureInWindow((_fieldX, fieldTop) => {
      scrollView.scrollTo({ y: Math.max(0, offset + fieldTop - top - SPACE_ABOVE), animated: true });
    });
  });
}
