import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { type Palette, SearchBox, Segmented, Select, spacing, type } from '@/ui';
import { ScanButton } from '../scan-button';
import type { Warehouse } from '../warehouses/warehouses';
import type { PickView } from './pick-view';

interface PickControlsProps {
  palette: Palette;
  view: PickView;
  /** Called with each step to another view. */
  leaveFor: (next: () => void) => void;
  vanName: string;
  places: readonly Warehouse[];
  /** The name of the place in view. */
  source: string;
  /** Tells where the search begins. */
  onSearchTop: (top: number) => void;
  onScan: (code: string) => void;
}

/** Which way the stock goes, where it lies, and the search for it. */
export function PickControls(props: PickControlsProps) {
  const { palette, view, leaveFor, vanName, places, source, onSearchTop, onScan } = props;
  const t = useT();
  const { isLoading } = view;
  const quiet = [type.caption, { color: palette.mutedForeground }];
  return (
    <View style={styles.controls}>
      <Segmented
        palette={palette}
        value={view.direction}
        options={[
          { value: 'load', label: t('mobile.vanStock.loadTheVan') },
          { value: 'return', label: t('mobile.vanStock.putItBack') },
        ]}
        onChange={(next) => leaveFor(() => view.setDirection(next))}
      />
      <Text style={quiet}>
        {t(isLoading ? 'mobile.vanStock.takingOnto' : 'mobile.vanStock.puttingBack', {
          source,
          van: vanName,
        })}
      </Text>
      <Select
        searchable
        palette={palette}
        label={t(isLoading ? 'mobile.vanStock.takingFrom' : 'mobile.vanStock.puttingBackTo')}
        searchPlaceholder={t('mobile.vanStock.searchLocations')}
        value={view.placeId}
        options={places.map(({ id, name }) => ({ value: id, label: name }))}
        onChange={(id) => leaveFor(() => view.setPlaceId(id))}
      />
      <View
        onLayout={({ nativeEvent }) => onSearchTop(nativeEvent.layout.y - spacing.sm)}
        style={styles.find}
      >
        <SearchBox
          palette={palette}
          value={view.typed}
          placeholder={t('mobile.vanStock.searchPlaceholder')}
          onChange={view.setTyped}
          style={{ flex: 1 }}
        />
        <ScanButton
          palette={palette}
          label={t('vehicles.pick.scan')}
          text={t('mobile.jobUsage.scan')}
          onScan={onScan}
        />
      </View>
      <Text style={quiet}>{t('mobile.vanStock.tickHint')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  controls: { gap: spacing.md, padding: spacing.lg },
  find: { flexDirection: 'row', gap: spacing.sm },
});
