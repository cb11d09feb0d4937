import type { ReactElement, ReactNode } from 'react';
import type { ScrollViewInstance } from 'react-native';
import type { Read } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import { KeyboardSpace } from '@/platform/keyboard-space';
import { BottomIsClear, type Palette, ReadPage } from '@/ui';
import { useNewestInView } from '../newest-in-view';
import { MessageList } from './message-list';

interface ThreadPageProps<Message extends { id: string }> {
  palette: Palette;
  /** The newest message last. */
  read: Read<Message[]>;
  draw: (message: Message, previous: Message | undefined) => ReactNode;
  /** Stands in an empty conversation. */
  empty: ReactElement;
  refreshControl?: ReactElement;
  /** Where the next message is written; takes the reader to the newest one when it is sent. */
  composer: (showNewest: () => void) => ReactNode;
}

/** A conversation. What is being written stays in reach also where nothing can be read. */
export function ThreadPage<Message extends { id: string }>(props: ThreadPageProps<Message>) {
  const { palette, read, composer, ...list } = props;
  const t = useT();
  const { scrolling, showNewest } = useNewestInView<ScrollViewInstance>(read.data?.at(-1)?.id);
  return (
    <KeyboardSpace style={{ backgroundColor: palette.background }}>
      <BottomIsClear value={true}>
        <ReadPage palette={palette} read={read} couldNotLoad={t('mobile.message.loadError')}>
          {(messages) => <MessageList messages={messages} view={scrolling} {...list} />}
        </ReadPage>
      </BottomIsClear>
      {composer(showNewest)}
    </KeyboardSpace>
  );
}
