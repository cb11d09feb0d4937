import { useState } from 'react';
import { Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useSteadyRows } from '@/data/reading/steady-rows';
import { inEnglish, useT } from '@/data/translation';
import { type CatalogueChoice, useLineItemCatalogue } from '@/features/sales/line-item-catalogue';
import { toCents } from '@/rules';
import {
  Button,
  Card,
  DetailRow,
  formatCurrency,
  ListRow,
  type Palette,
  ReadSection,
  SearchBox,
  spacing,
  type,
  useDebouncedSearch,
} from '@/ui';
import { QuantityRow } from '../quantity-row';
import { type Component, toItems, withChoice } from './bundle-form';
import { bundleTotalCents } from './bundles';

interface ComponentsProps {
  palette: Palette;
  components: readonly Component[];
  onChange: (components: Component[]) => void;
}

/** What is in a bundle, with the way to add to it. */
export function Components({ palette, components, onChange }: ComponentsProps) {
  const t = useT();
  const currency = useCurrency();
  const [isAdding, setAdding] = useState(false);
  const priceOfOne = (price: string) => inEnglish(`${price} each`, price);
  return (
    <Card palette={palette} title={t('mobile.priceBook.whatIsInIt')}>
      {components.length === 0 && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.bundle.empty')}</Text>
      )}
      {components.map((component) => (
        <QuantityRow
          key={`${component.type} ${component.id}`}
          palette={palette}
          name={component.name}
          caption={priceOfOne(formatCurrency(toCents(component.unitPrice), currency))}
          quantity={component.quantity}
          spoken={{
            quantity: t('mobile.bundle.howMany', { name: component.name }),
            remove: t('mobile.bundle.takeOut', { name: component.name }),
          }}
          onQuantity={(quantity) =>
            onChange(components.map((each) => (each === component ? { ...each, quantity } : each)))
          }
          onRemove={() => onChange(components.filter((each) => each !== component))}
        />
      ))}
      <DetailRow
        palette={palette}
        label={t('mobile.bundle.price')}
        value={formatCurrency(bundleTotalCents(toItems(components)), currency)}
        numeric
      />
      <Button
        palette={palette}
        variant="quiet"
        label={t(isAdding ? 'mobile.bundle.doneAdding' : 'mobile.bundle.addComponent')}
        onPress={() => setAdding(!isAdding)}
      />
      {isAdding && (
        <AddPanel palette={palette} onAdd={(choice) => onChange(withChoice(components, choice))} />
      )}
    </Card>
  );
}

const KIND_KEYS = {
  material: 'priceBook.type.material',
  product: 'priceBook.type.product',
  service: 'accounting.tabs.labour',
  bundle: 'priceBook.type.bundle',
} as const;

interface AddPanelProps {
  palette: Palette;
  onAdd: (choice: CatalogueChoice) => void;
}

function AddPanel({ palette, onAdd }: AddPanelProps) {
  const t = useT();
  const currency = useCurrency();
  const [typed, setTyped] = useState('');
  const choices = useLineItemCatalogue(useDebouncedSearch(typed), { includeBundles: false });
  const shown = useSteadyRows({ ...choices, items: choices.data ?? [] });
  return (
    <View style={{ gap: spacing.sm }}>
      <SearchBox
        palette={palette}
        value={typed}
        placeholder={t('mobile.bundle.searchPlaceholder')}
        autoFocus
        onChange={setTyped}
      />
      <ReadSection palette={palette} read={choices}>
        {() => null}
      </ReadSection>
      {choices.data?.length === 0 && (
        <Text style={[type.body, { color: palette.mutedForeground }]}>{t('common.lookup.empty')}</Text>
      )}
      <View style={{ marginHorizontal: -spacing.lg }}>
        {shown.map((choice, index) => (
          <ListRow
            key={`${choice.kind} ${choice.id}`}
            palette={palette}
            title={choice.name}
            subtitle={t(KIND_KEYS[choice.kind])}
            meta={formatCurrency(toCents(choice.unitPrice), currency)}
            last={index === shown.length - 1}
            onPress={() => onAdd(choice)}
          />
        ))}
      </View>
    </View>
  );
}
