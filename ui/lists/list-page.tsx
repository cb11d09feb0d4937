import { type Href, useRouter } from 'expo-router';
import { type ReactElement, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { readProblem } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { Button } from '../button';
import { Fab } from '../fab';
import { EmptyState } from '../notice';
import { ReadFrame, useReadWhenShown } from '../reading';
import { type Palette, touch } from '../theme/theme';
import { ListControls, type ListFilter, TogglePill } from './list-controls';
import { PagedList, type PagedRead } from './paged-list';
import { useDebouncedSearch } from './paged-query';

/** What the member looks for in a list, and its order: for the list's read and for its `ListPage`. */
export function useListView(firstSort = '') {
  const [typed, setTyped] = useState('');
  const [sort, setSort] = useState(firstSort);
  /** The text once the member has stopped typing. */
  const search = useDebouncedSearch(typed).trim();
  return { search, sort, typed, setTyped, setSort };
}

interface ListPageProps<Item extends { id: string }> {
  palette: Palette;
  view: ReturnType<typeof useListView>;
  read: PagedRead<Item>;
  row: (item: Item, isLast: boolean) => ReactElement;
  /** Stands above the rows and scrolls with them. */
  head?: ReactElement | null;
  /** Stands below them. */
  foot?: ReactElement | null;
  searchPlaceholder: string;
  /** Absent for a list with one order. */
  sorts?: readonly { value: string; label: MessageKey }[];
  filters?: readonly ListFilter[];
  /** Switches beside the filters. */
  toggles?: readonly { label: string; active: boolean; onPress: () => void }[];
  /** How many there are, at the end of the list; absent for one whose rows count themselves. */
  countOne?: MessageKey;
  countMany?: MessageKey;
  /** Says that nothing could be read; the reason stands below. */
  couldNotLoad: string;
  /** Says that nothing matches the search and the filters. */
  noMatch: string;
  /** Says that there is nothing at all, and may offer to look further. */
  empty: { title: string; body: string; further?: { label: string; onPress: () => void } | false };
  /**
   * The way to the form for a new one; absent for a member who may not add any. The invitation takes an empty
   * list's place.
   */
  add?: { href: Href; label: string; invitation?: string } | false;
}

/** A tab that is one long list: to search, filter, order and add to. */
export function ListPage<Item extends { id: string }>(props: ListPageProps<Item>) {
  const { palette, view, read, row, searchPlaceholder, sorts = [], filters = [], toggles = [], add } = props;
  const { countOne, countMany, couldNotLoad, noMatch, empty } = props;
  const t = useT();
  const router = useRouter();
  useReadWhenShown(read);

  const openForm = add ? () => router.navigate(add.href) : undefined;
  const order = {
    label: t('mobile.priceBook.orderBy'),
    value: view.sort,
    options: sorts.map(({ value, label }) => ({ value, label: t(label) })),
    onChange: view.setSort,
  };
  const isFiltered =
    view.search !== '' || filters.some(({ neutral, value }) => neutral !== undefined && value !== neutral);
  const problem = readProblem(read);
  const hasNothing = problem !== null && read.items.length === 0;
  const choices = [...filters.map(({ value }) => value), ...toggles.map(({ active }) => active)];

  return (
    <ReadFrame palette={palette} problem={hasNothing ? null : problem} refetch={read.refetch}>
      <ListControls
        palette={palette}
        search={view.typed}
        onSearch={view.setTyped}
        placeholder={searchPlaceholder}
        filters={sorts.length > 0 ? [...filters, order] : filters}
      >
        {toggles.map((toggle) => (
          <TogglePill key={toggle.label} palette={palette} {...toggle} />
        ))}
      </ListControls>
      <PagedList
        palette={palette}
        read={read}
        filter={[view.search, view.sort, ...choices].join()}
        row={row}
        // It would fail for the same reason, and say so beside the list's own words.
        head={hasNothing ? null : props.head}
        foot={props.foot}
        countOne={countOne}
        countMany={countMany}
        couldNotLoad={couldNotLoad}
        empty={
          isFiltered ? (
            <EmptyState palette={palette} title={t('mobile.money.noMatch')} body={noMatch} />
          ) : (
            <EmptyState
              palette={palette}
              title={empty.title}
              body={empty.body}
              action={
                <View style={styles.ways}>
                  {empty.further && <Button variant="quiet" palette={palette} {...empty.further} />}
                  {add && add.invitation !== undefined && openForm && (
                    <Button palette={palette} label={add.invitation} onPress={openForm} />
                  )}
                </View>
              }
            />
          )
        }
        fab={Boolean(add)}
      />
      {add && openForm && <Fab palette={palette} label={add.label} onPress={openForm} />}
    </ReadFrame>
  );
}

const styles = StyleSheet.create({
  ways: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: touch.gap },
});
