import { useState } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import { useSteadyRows } from '@/data/reading/steady-rows';
import { useT } from '@/data/translation';
import { toCents } from '@/rules';
import {
  Badge,
  Button,
  EmptyState,
  formatCurrency,
  List,
  ListRow,
  type Palette,
  ReadInstead,
  SearchBox,
  SectionHeading,
  Sheet,
  spacing,
  type,
} from '@/ui';
import { type CatalogueChoice, useLineItemCatalogue } from '../line-item-catalogue';

const KINDS = ['material', 'product', 'service', 'bundle'] as const;

interface CatalogueButtonProps {
  palette: Palette;
  currency: string;
  onPick: (choice: CatalogueChoice) => void;
}

/** Opens the priced catalogue, from which several things can be taken in a row. */
export function CatalogueButton({ palette, currency, onPick }: CatalogueButtonProps) {
  const t = useT();
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button
        variant="quiet"
        size="small"
        palette={palette}
        label={t('mobile.lineItems.addFromCatalogue')}
        style={{ flexGrow: 1, flexBasis: 120 }}
        onPress={() => setOpen(true)}
      />
      <Sheet
        visible={open}
        palette={palette}
        label={t('mobile.lineItems.addFromCatalogue')}
        onClose={() => setOpen(false)}
      >
        <Catalogue palette={palette} currency={currency} onPick={onPick} />
        <Button palette={palette} label={t('mobile.bundle.doneAdding')} onPress={() => setOpen(false)} />
      </Sheet>
    </>
  );
}

function Catalogue({ palette, currency, onPick }: CatalogueButtonProps) {
  const t = useT();
  const { height } = useWindowDimensions();
  const [search, setSearch] = useState('');
  const [picked, setPicked] = useState<Record<string, number>>({});
  const read = useLineItemCatalogue(search);
  const choices = useSteadyRows({ ...read, items: read.data ?? [] });
  const rows = KINDS.flatMap((kind) => choices.filter((choice) => choice.kind === kind));

  const pick = (choice: CatalogueChoice) => {
    onPick(choice);
    setPicked((before) => ({ ...before, [choice.id]: (before[choice.id] ?? 0) + 1 }));
  };
  return (
    <View style={{ height, flexShrink: 1, marginHorizontal: -spacing.lg, marginBottom: spacing.md }}>
      <SearchBox
        palette={palette}
        value={search}
        placeholder={t('mobile.lineItems.catalogueHint')}
        onChange={setSearch}
        style={{ marginHorizontal: spacing.lg }}
      />
      <List
        palette={palette}
        data={rows}
        extraData={picked}
        keyExtractor={(choice) => choice.id}
        renderItem={({ item, index }) => (
          <>
            {item.kind !== rows[index - 1]?.kind && (
              <SectionHeading palette={palette}>{t(`mobile.lineItems.group.${item.kind}`)}</SectionHeading>
            )}
            <ListRow
              palette={palette}
              title={item.name}
              trailing={
                <>
                  {picked[item.id] && (
                    <Badge palette={palette} tone="success" label={`+ ${picked[item.id]}`} />
                  )}
                  <Text style={[type.body, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>
                    {formatCurrency(toCents(item.unitPrice), currency)}
                  </Text>
                </>
              }
              last={item.kind !== rows[index + 1]?.kind}
              onPress={() => pick(item)}
            />
          </>
        )}
        ListEmptyComponent={
          <ReadInstead palette={palette} read={read} couldNotLoad={t('mobile.priceBook.loadError')}>
            <EmptyState
              palette={palette}
              title={t(search ? 'mobile.money.noMatch' : 'mobile.catalogue.title')}
              body={t(search ? 'common.lookup.empty' : 'mobile.lineItems.catalogueEmpty')}
            />
          </ReadInstead>
        }
      />
    </View>
  );
}
