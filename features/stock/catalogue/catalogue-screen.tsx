import { Stack, useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Badge,
  formatCurrency,
  ListPage,
  ListRow,
  NoticeScreen,
  type Palette,
  useListView,
  usePalette,
} from '@/ui';
import {
  CATALOGUE_FILTERS,
  type CatalogueFilter,
  type CatalogueListItem,
  useCatalogue,
} from './catalogue-list';
import { type CatalogueKind, isCatalogueKind, writePermission } from './kinds';

/** One kind of what the business buys, keeps and sells, as a list to search. */
export function CatalogueScreen() {
  const t = useT();
  const { kind } = useLocalSearchParams<{ kind: string }>();
  if (!isCatalogueKind(kind)) return <NoSuchCatalogue />;
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t(`mobile.catalogue.${kind}.plural`) }} />
      <Catalogue key={kind} kind={kind} />
    </>
  );
}

export function NoSuchCatalogue() {
  const palette = usePalette();
  const t = useT();
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('mobile.catalogue.title') }} />
      <NoticeScreen
        palette={palette}
        title={t('mobile.catalogue.notFound')}
        body={t('mobile.catalogue.notFoundBody')}
      />
    </>
  );
}

function Catalogue({ kind }: { kind: CatalogueKind }) {
  const palette = usePalette();
  const t = useT();
  const view = useListView();
  const [filter, setFilter] = useState<CatalogueFilter>('all');
  const items = useCatalogue(kind, view.search, filter);
  const canWrite = useMay(writePermission(kind));
  const addLabel = t(`mobile.catalogue.${kind}.addButton`);
  return (
    <ListPage
      palette={palette}
      view={view}
      read={items}
      row={(item, isLast) => <CatalogueRow palette={palette} kind={kind} item={item} last={isLast} />}
      searchPlaceholder={t(`mobile.catalogue.${kind}.search`)}
      filters={[
        {
          label: t('activity.show'),
          value: filter,
          neutral: 'all',
          options: CATALOGUE_FILTERS.map(({ value, labelKey }) => ({ value, label: t(labelKey) })),
          onChange: (value) =>
            setFilter(CATALOGUE_FILTERS.find((each) => each.value === value)?.value ?? 'all'),
        },
      ]}
      countOne={`mobile.catalogue.${kind}.countOne`}
      countMany={`mobile.catalogue.${kind}.countMany`}
      couldNotLoad={t(`mobile.catalogue.${kind}.loadError`)}
      noMatch={t('mobile.catalogue.noMatch')}
      empty={{ title: t(`mobile.catalogue.${kind}.empty`), body: '' }}
      add={canWrite && { href: `/catalogue/${kind}/new`, label: addLabel, invitation: addLabel }}
    />
  );
}

interface CatalogueRowProps {
  palette: Palette;
  kind: CatalogueKind;
  item: CatalogueListItem;
  last: boolean;
}

function CatalogueRow({ palette, kind, item, last }: CatalogueRowProps) {
  const t = useT();
  const router = useRouter();
  const currency = useCurrency();
  const { id, name, subtitle, amountCents, onHand: quantity, unit, isActive } = item;
  const stock =
    quantity !== null &&
    (unit
      ? t('mobile.catalogue.onHandUnit', { quantity, unit })
      : t('mobile.catalogue.onHand', { quantity }));
  return (
    <ListRow
      palette={palette}
      title={name}
      subtitle={[subtitle, stock].filter(Boolean).join(' · ')}
      trailing={!isActive && <Badge palette={palette} label={t('materials.inactive')} />}
      meta={amountCents === null ? null : formatCurrency(amountCents, currency)}
      last={last}
      onPress={() => router.navigate(`/catalogue/${kind}/${id}`)}
    />
  );
}
