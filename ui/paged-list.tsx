import type { ReactElement } from 'react';
import { View } from 'react-native';
import { readProblem } from '@/data/read-problem';
import { useSteadyRows } from '@/data/steady-rows';
import type { MessageKey } from '@/i18n';
import { describeError } from './errors';
import { ErrorText } from './field';
import { List } from './list';
import { ListFooter } from './list-controls';
import { EmptyState, Loading } from './notice';
import type { usePagedQuery } from './paged-query';
import { usePullToRefresh } from './pull-to-refresh';
import { type Palette, spacing } from './theme';

/** As `usePagedQuery` gives it; a list made of several reads may refresh them together. */
type PagedRead<Item> = Pick<
  ReturnType<typeof usePagedQuery<unknown, Item>>,
  | 'data'
  | 'items'
  | 'error'
  | 'isPending'
  | 'isLoading'
  | 'fetchStatus'
  | 'isRefetching'
  | 'isFetchingNextPage'
  | 'exhausted'
  | 'loadMore'
> & { refetch: () => Promise<unknown> };

interface PagedListProps<Item extends { id: string }> {
  palette: Palette;
  read: PagedRead<Item>;
  /** Names the search and the order: when they change, the list begins at its top. */
  filter: string;
  row: (item: Item, isLast: boolean) => ReactElement;
  countOne: MessageKey;
  countMany: MessageKey;
  /** Says that nothing could be read; the reason stands below. */
  couldNotLoad: string;
  /** What stands in an empty list's place. */
  empty: ReactElement;
  /** Leaves room for the add button. */
  fab?: boolean;
}

/** A list that is read as the member scrolls, in each of its states. */
export function PagedList<Item extends { id: string }>(props: PagedListProps<Item>) {
  const { palette, read, filter, row, countOne, countMany, couldNotLoad, empty, fab = false } = props;
  const items = useSteadyRows(read);
  const pull = usePullToRefresh(read);
  const problem = readProblem(read);

  let instead = empty;
  if (problem) {
    instead = <EmptyState palette={palette} title={couldNotLoad} body={describeError(problem)} />;
  } else if (read.isPending) {
    instead = <Loading palette={palette} />;
  }
  return (
    <List
      key={filter}
      palette={palette}
      style={{ opacity: read.isLoading && items.length > 0 ? 0.6 : 1 }}
      fab={fab && items.length > 0}
      data={items}
      keyExtractor={(item) => item.id}
      renderItem={({ item, index }) => row(item, index === items.length - 1)}
      onEndReached={read.loadMore}
      {...pull}
      ListEmptyComponent={instead}
      ListFooterComponent={
        <>
          <ListFooter
            palette={palette}
            loading={read.isFetchingNextPage}
            count={items.length}
            exhausted={read.exhausted}
            countOne={countOne}
            countMany={countMany}
          />
          {problem && items.length > 0 && (
            <View style={{ alignItems: 'center', padding: spacing.lg }}>
              <ErrorText palette={palette} message={describeError(problem)} />
            </View>
          )}
        </>
      }
    />
  );
}
