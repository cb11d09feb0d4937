import type { ComponentProps } from 'react';
import type { Read } from '@/data/read-problem';
import { usePullToRefresh } from './pull-to-refresh';
import { ReadPage } from './reading';
import { RefreshControl } from './refresh-control';
import { useFieldReveal } from './reveal-field';
import { Screen } from './screen';

interface RecordPageProps<Data> extends ComponentProps<typeof ReadPage<Data>> {
  read: Read<Data> & { isRefetching: boolean };
}

/** A `ReadPage` of cards below each other, read again on a pull. */
export function RecordPage<Data>({ children, ...page }: RecordPageProps<Data>) {
  const { palette, read } = page;
  const pull = usePullToRefresh(read);
  const scrolling = useFieldReveal();
  return (
    <ReadPage {...page}>
      {(record) => (
        <Screen
          scroll
          palette={palette}
          refreshControl={<RefreshControl palette={palette} {...pull} />}
          {...scrolling}
        >
          {children(record)}
        </Screen>
      )}
    </ReadPage>
  );
}
