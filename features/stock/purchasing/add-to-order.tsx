import { type Dispatch, type SetStateAction, useEffect, useEffectEvent } from 'react';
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
import { type DraftLine, withCode, withFound, withFreeText, withMaterial } from './order-draft';
import { type OrderableMaterial, useMaterialByCode, useOrderableMaterials } from './orderable-materials';

interface AddToOrderProps {
  palette: Palette;
  /** What stands in the search. */
  typed: string;
  onType: Dispatch<SetStateAction<string>>;
  lines: readonly DraftLine[];
  onLines: (change: (lines: readonly DraftLine[]) => readonly DraftLine[]) => void;
}

/** Finds materials by their names and codes, and takes what the catalogue doesn't have as it was typed. */
export function AddToOrder({ palette, typed, onType, lines, onLines }: AddToOrderProps) {
  const t = useT();
  const findByCode = useMaterialByCode();
  const search = typed.trim();

  const waiting = lines.find(({ code }) => code === search);

  const add = (material: OrderableMaterial) => {
    onType('');
    onLines((now) => (waiting ? withFound(now, search, material) : withMaterial(now, material)));
  };

  const lookUp = useEffectEvent(async (code: string) => {
    const material = await findByCode(code).catch(() => null);
    onLines((now) => withFound(now, code, material));
    // The search shows what is like it.
    if (!material) onType((now) => now || code);
  });
  const codes = lines.flatMap(({ code, isUnknown }) => (code && !isUnknown ? code : [])).join('\n');
  useEffect(() => {
    for (const code of codes.split('\n').filter(Boolean)) void lookUp(code);
  }, [codes]);

  return (
    <View style={{ gap: spacing.sm }}>
      <Text style={[type.label, { color: palette.foreground }]}>{t('mobile.newOrder.searchCatalogue')}</Text>
      <SearchBox
        palette={palette}
        value={typed}
        placeholder={t('mobile.newOrder.searchPlaceholder')}
        onChange={onType}
      />
      <ScanButton
        palette={palette}
        label={t('vehicles.pick.scan')}
        onScan={(code) => {
          onType('');
          onLines((now) => withCode(now, code));
        }}
      />
      {search !== '' && (
        <>
          <Matches palette={palette} search={search} onChoose={add} />
          {/* A line that nothing matches has this button itself. */}
          {!waiting?.isUnknown && (
            <Button
              inline
              palette={palette}
              variant="quiet"
              size="small"
              label={t('mobile.newOrder.addAnyway', { search })}
              onPress={() => {
                onType('');
                onLines((now) => withFreeText(now, search));
              }}
            />
          )}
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
