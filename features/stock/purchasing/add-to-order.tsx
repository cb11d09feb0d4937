import { useState } from 'react';
import { Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useSteadyRows } from '@/data/reading/steady-rows';
import { useT } from '@/data/translation';
import { toCents } from '@/rules';
import {
  Button,
  formatCurrency,
  ListRow,
  type Palette,
  ReadSection,
  SearchBox,
  spacing,
  type,
  useDebouncedSearch,
} from '@/ui';
import { ScanButton } from '../scan-button';
import { type DraftLine, withFreeText, withMaterial } from './order-draft';
import { type OrderableMaterial, useMaterialByCode, useOrderableMaterials } from './orderable-materials';

interface AddToOrderProps {
  palette: Palette;
  onLines: (change: (lines: readonly DraftLine[]) => readonly DraftLine[]) => void;
}

/** Finds materials by their names and codes, and takes what the catalogue doesn't have as it was typed. */
export function AddToOrder({ palette, onLines }: AddToOrderProps) {
  const t = useT();
  const [typed, setTyped] = useState('');
  const findByCode = useMaterialByCode();
  const search = typed.trim();

  const add = (material: OrderableMaterial) => {
    setTyped('');
    onLines((lines) => withMaterial(lines, material));
  };
  async function addScanned(code: string) {
    // The search shows it at once, and says what is wrong when it can't be looked up.
    setTyped(code);
    const material = await findByCode(code).catch(() => null);
    if (!material) return;
    setTyped((now) => (now === code ? '' : now));
    onLines((lines) => withMaterial(lines, material));
  }
  return (
    <View style={{ gap: spacing.sm }}>
      <Text style={[type.label, { color: palette.foreground }]}>{t('mobile.newOrder.searchCatalogue')}</Text>
      <SearchBox
        palette={palette}
        value={typed}
        placeholder={t('mobile.newOrder.searchPlaceholder')}
        onChange={setTyped}
      />
      <ScanButton palette={palette} label={t('vehicles.pick.scan')} onScan={addScanned} />
      {search !== '' && (
        <>
          <Matches palette={palette} search={search} onChoose={add} />
          <Button
            inline
            palette={palette}
            variant="quiet"
            size="small"
            label={t('mobile.newOrder.addAnyway', { search })}
            onPress={() => {
              setTyped('');
              onLines((lines) => withFreeText(lines, search));
            }}
          />
        </>
      )}
    </View>
  );
}

interface MatchesProps {
  palette: Palette;
  search: string;
  onChoose: (material: OrderableMaterial) => void;
}

function Matches({ palette, search, onChoose }: MatchesProps) {
  const currency = useCurrency();
  const read = useOrderableMaterials(useDebouncedSearch(search));
  const materials = useSteadyRows({ ...read, items: read.data ?? [] });
  return (
    <>
      <ReadSection palette={palette} read={read}>
        {() => null}
      </ReadSection>
      <View style={{ marginHorizontal: -spacing.lg }}>
        {materials.map((material, place) => (
          <ListRow
            key={material.id}
            palette={palette}
            title={material.name}
            subtitle={material.sku}
            meta={formatCurrency(toCents(material.unitCost), currency)}
            last={place === materials.length - 1}
            onPress={() => onChoose(material)}
          />
        ))}
      </View>
    </>
  );
}
