import { useState } from 'react';
import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { type PriceBookSort, sortPriceBook } from '@/rules';
import { ListPage, type Palette, PermittedScreen, spacing, type, useListView, usePalette } from '@/ui';
import { GroupHeading } from './group-heading';
import { ALL_TYPES, groupIntoLines } from './lines';
import {
  PRICE_BOOK_LIMIT,
  type PriceBookFilter,
  type PriceBookType,
  usePriceBook,
  usePriceBookAccess,
} from './price-book';
import { PriceRow } from './price-row';

export function PriceBookScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('mobile.priceBook.title')}
      permission="priceBook:read"
      refusal={t('mobile.priceBook.noPermission')}
    >
      <PriceBook />
    </PermittedScreen>
  );
}

const SORTS = [
  { value: 'name', label: 'common.name' },
  { value: 'price', label: 'mobile.priceBook.sortDearest' },
  { value: 'margin', label: 'mobile.priceBook.sortMargin' },
] as const satisfies readonly { value: PriceBookSort; label: string }[];

/** What the business sells, in one list: a type opens to its rows, a row to what stands behind its price. */
function PriceBook() {
  const palette = usePalette();
  const t = useT();
  const { canSeeInventory, canSeeServices, canSeeBundles } = usePriceBookAccess();
  const view = useListView('name');
  const [filter, setFilter] = useState<PriceBookFilter>('all');
  const [openTypes, setOpenTypes] = useState<readonly PriceBookType[]>([]);
  const [openRow, setOpenRow] = useState<string | null>(null);
  const book = usePriceBook(view.search, filter);

  // Who looks for something wants to see it.
  const isLooking = view.search !== '' || filter !== 'all';
  const sort = SORTS.find(({ value }) => value === view.sort)?.value ?? 'name';
  const lines = groupIntoLines(
    sortPriceBook(book.data?.entries ?? [], sort),
    isLooking ? ALL_TYPES : openTypes,
  );

  const types: { value: PriceBookFilter; label: string }[] = [
    { value: 'all', label: t('activity.everything') },
    ...(canSeeInventory
      ? [
          { value: 'product' as const, label: t('common.lineItems.productsGroup') },
          { value: 'material' as const, label: t('common.lineItems.materialsGroup') },
        ]
      : []),
    ...(canSeeServices ? [{ value: 'service' as const, label: t('common.lineItems.servicesGroup') }] : []),
    ...(canSeeBundles ? [{ value: 'bundle' as const, label: t('common.lineItems.bundlesGroup') }] : []),
  ];
  const typeFilter = {
    label: t('activity.show'),
    value: filter,
    neutral: 'all',
    options: types,
    onChange: (value: string) => setFilter(types.find((each) => each.value === value)?.value ?? 'all'),
  };

  return (
    <ListPage
      palette={palette}
      view={view}
      read={{ ...book, items: lines }}
      row={(line) => {
        if (line.kind === 'entry') {
          return (
            <PriceRow
              palette={palette}
              entry={line.entry}
              bundleItems={book.data?.bundleItems.get(line.entry.id)}
              open={openRow === line.id}
              last={line.last}
              onPress={() => setOpenRow(openRow === line.id ? null : line.id)}
            />
          );
        }
        const { type: kind, open, count } = line;
        const isCutOff = book.data?.cutOff.includes(kind);
        return (
          <>
            <GroupHeading
              palette={palette}
              type={kind}
              count={isCutOff ? `${count}+` : String(count)}
              open={open}
              onPress={
                isLooking
                  ? undefined
                  : () =>
                      setOpenTypes(open ? openTypes.filter((each) => each !== kind) : [...openTypes, kind])
              }
            />
            {open && isCutOff && <FirstOnly palette={palette} />}
          </>
        );
      }}
      searchPlaceholder={t('mobile.priceBook.searchPlaceholder')}
      sorts={canSeeInventory ? SORTS : SORTS.filter(({ value }) => value !== 'margin')}
      filters={types.length > 2 ? [typeFilter] : []}
      couldNotLoad={t('mobile.priceBook.loadError')}
      noMatch={t('mobile.priceBook.noMatchHint')}
      empty={{ title: t('mobile.priceBook.empty'), body: t('mobile.priceBook.emptyHint') }}
    />
  );
}

/** Neither the count nor the order covers more than what was read; the search does. */
function FirstOnly({ palette }: { palette: Palette }) {
  const t = useT();
  return (
    <Text
      style={[
        type.caption,
        { paddingHorizontal: spacing.lg, paddingVertical: spacing.sm, color: palette.mutedForeground },
      ]}
    >
      {t('customers.detail.timeline.showing', {
        from: 1,
        to: PRICE_BOOK_LIMIT,
        total: `${PRICE_BOOK_LIMIT}+`,
      })}
      {'. '}
      {t('mobile.priceBook.noMatchHint')}
    </Text>
  );
}
