import { useIsFocused } from 'expo-router';
import { useLayoutEffect, useRef, useState } from 'react';
import type { LayoutChangeEvent, ScrollViewInstance, ScrollViewProps } from 'react-native';

const NO_ROOM = { above: 0, below: 0 };

export type RowOrder<Row> = ReturnType<typeof useRowOrder<Row>>;

/**
 * For rows that are put in order by arrows: the page follows each move by the height of the row that was passed, so
 * that the next tap of the same finger moves the same row. Where it can't scroll so far, it gets the room.
 */
export function useRowOrder<Row>(
  rows: readonly Row[],
  idOf: (row: Row) => string,
  onChange: (rows: Row[]) => void,
) {
  const scrollView = useRef<ScrollViewInstance>(null);
  const page = useRef({ offset: 0, height: 0, content: 0 });
  const heights = useRef(new Map<string, number>());
  const target = useRef<number | null>(null);
  const [room, setRoom] = useState(NO_ROOM);
  if (!useIsFocused() && room !== NO_ROOM) setRoom(NO_ROOM);

  // Once the rows stand in their new order, and before anybody sees it.
  useLayoutEffect(() => {
    if (target.current !== null) scrollView.current?.scrollTo({ y: target.current, animated: false });
    target.current = null;
  });

  const scroll = {
    ref: scrollView,
    onScroll: ({ nativeEvent }) => {
      page.current.offset = nativeEvent.contentOffset.y;
    },
    onLayout: ({ nativeEvent }) => {
      page.current.height = nativeEvent.layout.height;
    },
    onContentSizeChange: (_width, height) => {
      page.current.content = height;
    },
  } satisfies ScrollViewProps & { ref: unknown };

  return {
    room,
    scroll,
    measure: (row: Row) => (event: LayoutChangeEvent) => {
      heights.current.set(idOf(row), event.nativeEvent.layout.height);
    },
    move(place: number, by: 1 | -1) {
      const passed = rows[place + by];
      if (!passed) return;
      const { offset, height, content } = page.current;
      const next = offset + by * (heights.current.get(idOf(passed)) ?? 0);
      const above = Math.max(0, -next);
      const below = Math.max(0, next + height - content);
      if (above + below > 0) setRoom({ above: room.above + above, below: room.below + below });
      target.current = Math.max(0, next);
      const order = [...rows];
      order.splice(place + by, 0, ...order.splice(place, 1));
      onChange(order);
    },
  };
}
