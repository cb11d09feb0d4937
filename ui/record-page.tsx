import type { ComponentProps } from 'react';
import type { Read } from '@/data/reading/read-problem';
import { useFieldReveal } from './forms/reveal-field';
import { usePullToRefresh } from './lists/pull-to-refresh';
import { RefreshControl } from './lists/refresh-control';
import { ReadPage } from './reading';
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
