import { type ReactElement, type ReactNode, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewInstance,
} from 'react-native';
import { keyboardScroll, spacing } from '@/ui';
import { PageGround } from '@/ui/thumb';
import type { useNewestInView } from '../newest-in-view';

interface MessageListProps<Message extends { id: string }> {
  /** The newest last. */
  messages: readonly Message[];
  draw: (message: Message, previous: Message | undefined) => ReactNode;
  /** Stands in an empty conversation. */
  empty?: ReactElement;
  /** Stands before the first message. */
  start?: ReactElement;
  /** From `useNewestInView`. */
  view: ReturnType<typeof useNewestInView<ScrollViewInstance>>['scrolling'];
  refreshControl?: ReactElement;
}

/** So many messages fill any screen several times over. */
const PART = 40;

/** What was said, from the newest back: however long it is, only as much is drawn as somebody reads back. */
export function MessageList<Message extends { id: string }>(props: MessageListProps<Message>) {
  const { messages, draw, empty, start, view, refreshControl } = props;
  const [oldest, setOldest] = useState(() => messages.at(-PART)?.id);
  const from = Math.max(
    0,
    messages.findIndex(({ id }) => id === oldest),
  );

  const follow = (event: NativeSyntheticEvent<NativeScrollEvent>) => {
    view.onScroll(event);
    const { contentOffset, layoutMeasurement } = event.nativeEvent;
    const isNearStart = contentOffset.y < 2 * layoutMeasurement.height;
    if (!isNearStart || from === 0) return;
    // At the very top a browser would show what comes in above, and nobody could scroll on.
    if (contentOffset.y <= 0) view.ref.current?.scrollTo({ y: 1, animated: false });
    setOldest(messages[Math.max(0, from - PART)]?.id);
  };

  return (
    <ScrollView
      style={{ flex: 1 }}
      contentContainerStyle={{ flexGrow: 1, gap: spacing.md, padding: spacing.lg }}
      // What is drawn above must not push away what is being read. A browser sees to that by itself.
      maintainVisibleContentPosition={{ minIndexForVisible: 0 }}
      refreshControl={refreshControl}
      {...keyboardScroll}
      {...view}
      onScroll={follow}
    >
      <PageGround>
        {from === 0 && start}
        {messages.length === 0 && empty}
        {messages.slice(from).map((message, place) => draw(message, messages[from + place - 1]))}
      </PageGround>
    </ScrollView>
  );
}
