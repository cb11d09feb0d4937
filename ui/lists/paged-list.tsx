import type { ReactElement } from 'react';
import { View } from 'react-native';
import type { ReadState, Refetch } from '@/data/reading/read-problem';
import { useSteadyRows } from '@/data/reading/steady-rows';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { Button } from '../button';
import { Loading } from '../notice';
import { ReadInstead } from '../reading';
import { type Palette, spacing, touch } from '../theme/theme';
import { List } from './list';
import { ListFooter } from './list-controls';
import { usePullToRefresh } from './pull-to-refresh';

/** As `usePagedQuery` gives it; a list that comes whole has its `items` alone. */
export type PagedRead<Item> = ReadState & {
  data: unknown;
  items: Item[];
  isLoading: boolean;
  isRefetching: boolean;
  refetch: Refetch;
  isFetchingNextPage?: boolean;
  exhausted?: boolean;
  loadMore?: () => void;
};

interface PagedListProps<Item extends { id: string }> {
  palette: Palette;
  read: PagedRead<Item>;
  /** Names the search and the order: when they change, the list begins at its top. */
  filter: string;
  row: (item: Item, isLast: boolean) => ReactElement;
  /** Stands above the rows and scrolls with them. */
  head?: ReactElement | null;
  /** Stands below them. */
  foot?: ReactElement | null;
  countOne?: MessageKey;
  countMany?: MessageKey;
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
  const { isFetchingNextPage = false, exhausted = true, loadMore } = read;
  const items = useSteadyRows(read);
  const pull = usePullToRefresh(read);
  // While more are to come no row is the last, and those that are there need not be drawn anew for each page.
  const lastPlace = exhausted ? items.length - 1 : -1;

  return (
    <List
      key={filter}
      palette={palette}
      style={{ opacity: read.isLoading && items.length > 0 ? 0.6 : 1 }}
      fab={fab && items.length > 0}
      data={items}
      keyExtractor={(item) => item.id}
      renderItem={({ item, index }) => row(item, index === lastPlace)}
      onEndReached={loadMore}
      {...pull}
      ListHeaderComponent={props.head ?? undefined}
      ListEmptyComponent={
        <ReadInstead palette={palette} read={read} couldNotLoad={couldNotLoad}>
          {empty}
        </ReadInstead>
      }
      ListFooterComponent={
        <>
          {countOne && countMany && (
            <ListFooter
              palette={palette}
              loading={isFetchingNextPage}
              count={items.length}
              exhausted={exhausted}
              countOne={countOne}
              countMany={countMany}
            />
          )}
          {props.foot}
        </>
      }
    />
  );
}

/** The foot of a list that goes back in time. */
export function OlderRows({ palette, read }: { palette: Palette; read: PagedRead<unknown> }) {
  const t = useT();
  if (read.exhausted ?? true) return null;
  return (
    <View style={{ minHeight: touch.min, margin: spacing.lg }}>
      {read.isFetchingNextPage ? (
        <Loading palette={palette} />
      ) : (
        <Button
          variant="quiet"
          palette={palette}
          label={t('activity.older')}
          onPress={() => read.loadMore?.()}
        />
      )}
    </View>
  );
}
