import { type Href, useRouter } from 'expo-router';
import type { ReactElement } from 'react';
import type { Read } from '@/data/reading/read-problem';
import { EmptyState, Fab, List, type Palette, ReadPage, usePullToRefresh } from '@/ui';

interface WholeListProps<Item> {
  palette: Palette;
  read: Read<Item[]> & { isRefetching: boolean };
  /** Says that nothing could be read; the reason stands below. */
  couldNotLoad: string;
  idOf: (item: Item) => string;
  row: (item: Item, isLast: boolean) => ReactElement;
  /** Says that there is nothing. */
  empty: { title: string; body: string; action?: ReactElement };
  /** The way to a new one. */
  add?: { href: Href; label: string };
}

/** A page that is one list, all of which comes in one read. */
export function WholeList<Item>(props: WholeListProps<Item>) {
  const { palette, read, couldNotLoad, idOf, row, empty, add } = props;
  const router = useRouter();
  const pull = usePullToRefresh(read);
  return (
    <ReadPage palette={palette} read={read} couldNotLoad={couldNotLoad}>
      {(items) => (
        <>
          <List
            palette={palette}
            fab={add !== undefined}
            data={items}
            keyExtractor={idOf}
            renderItem={({ item, index }) => row(item, index === items.length - 1)}
            {...pull}
            ListEmptyComponent={<EmptyState palette={palette} {...empty} />}
          />
          {add && <Fab palette={palette} label={add.label} onPress={() => router.navigate(add.href)} />}
        </>
      )}
    </ReadPage>
  );
}
