import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { holdsDraft } from '@/data/sending/use-draft';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Badge,
  Button,
  Card,
  CardTitle,
  formatNumber,
  List,
  ListRow,
  type Palette,
  ReadInstead,
  ReadPage,
  RecordHeader,
  RecordScreen,
  SectionHeading,
  type Submit,
  spacing,
  type,
  usePalette,
  usePullToRefresh,
  useReadWhenShown,
  useSubmit,
  useWayBack,
} from '@/ui';
import { MoveStock } from './move-stock';
import { RemoveWarehouse } from './remove-warehouse';
import { type StockLine, useStockAtLocation } from './warehouse-stock';
import { useDeleteWarehouse, useWarehouses, type Warehouse } from './warehouses';

/** One location: what lies there, and the way to move it elsewhere. */
export function WarehouseScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('jobs.location.title')}
      permission="warehouses:read"
      refusal={t('mobile.warehouse.noPermission')}
      page={StoredWarehouse}
    />
  );
}

function StoredWarehouse({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const canWrite = useMay('warehouses:write');
  const locations = useWarehouses();
  const goBack = useWayBack('/warehouses');
  const remove = useSubmit(useDeleteWarehouse(id), {
    label: t('common.remove'),
    leave: goBack,
    done: () => ({ title: t('mobile.warehouse.removed') }),
  });
  const listed = locations.data?.find((each) => each.id === id);
  const [lastSeen, setLastSeen] = useState(listed);
  if (listed && listed !== lastSeen) setLastSeen(listed);
  // Once removed it leaves the list before its page has closed.
  const location = listed ?? (remove.busy ? lastSeen : locations.data && null);
  return (
    <>
      {location && (
        <RecordHeader
          title={location.name}
          edit={
            canWrite &&
            location.vehicleId === null && { label: t('common.edit'), href: `/warehouses/edit/${id}` }
          }
        />
      )}
      <ReadPage
        palette={palette}
        read={{ ...locations, data: location }}
        couldNotLoad={t('mobile.plan.loadError')}
        missing={{ body: t('mobile.warehouse.gone') }}
      >
        {(known) => (
          <Stock
            palette={palette}
            location={known}
            others={(locations.data ?? []).filter((each) => each.id !== id)}
            remove={remove}
          />
        )}
      </ReadPage>
    </>
  );
}

interface StockProps {
  palette: Palette;
  location: Warehouse;
  others: readonly Warehouse[];
  remove: Submit<void>;
}

function Stock({ palette, location, others, remove }: StockProps) {
  const t = useT();
  const router = useRouter();
  const canWrite = useMay('warehouses:write');
  const stock = useStockAtLocation(location.id);
  useReadWhenShown(stock);
  const pull = usePullToRefresh(stock);
  const [moving, setMoving] = useState<StockLine | null>();
  const lines = stock.data ?? [];
  if (moving === undefined && stock.data) {
    // A sheet whose last try may have arrived tells what lies there now.
    const isOpen = ({ itemId }: StockLine) => holdsDraft(`stock-move:${itemId}:${location.id}`);
    setMoving(lines.find(isOpen) ?? null);
  }
  return (
    <>
      <List
        palette={palette}
        data={lines}
        keyExtractor={(line) => line.id}
        {...pull}
        ListHeaderComponent={
          <>
            <Identity palette={palette} location={location} />
            <SectionHeading palette={palette}>{t('mobile.warehouse.whatIsHere')}</SectionHeading>
            {canWrite && lines.length > 0 && others.length === 0 && (
              <Text style={[type.caption, styles.caption, { color: palette.mutedForeground }]}>
                {t('mobile.warehouse.nowhereToMove')}
              </Text>
            )}
          </>
        }
        renderItem={({ item: line, index }) => (
          <ListRow
            palette={palette}
            title={line.name}
            subtitle={line.sku}
            trailing={<Quantity palette={palette} line={line} />}
            last={index === lines.length - 1}
            onPress={() =>
              canWrite ? setMoving(line) : router.navigate(`/catalogue/${line.itemType}/${line.itemId}`)
            }
          />
        )}
        ListEmptyComponent={
          <View style={styles.empty}>
            <ReadInstead palette={palette} read={stock} couldNotLoad={t('warehouses.stock.title')}>
              <Text style={[type.body, styles.caption, { color: palette.mutedForeground }]}>
                {t('mobile.warehouse.empty')}
              </Text>
            </ReadInstead>
          </View>
        }
        ListFooterComponent={
          canWrite && location.vehicleId === null ? (
            <RemoveWarehouse
              palette={palette}
              location={location}
              // What nobody has been able to read may be there.
              holdsStock={stock.data === undefined || lines.length > 0}
              remove={remove}
            />
          ) : undefined
        }
      />
      {moving && (
        <MoveStock
          key={moving.id}
          palette={palette}
          from={location.id}
          line={moving}
          destinations={others}
          onClose={() => setMoving(null)}
        />
      )}
    </>
  );
}

function Quantity({
  palette,
  line: { quantityOnHand: quantity, unit },
}: {
  palette: Palette;
  line: StockLine;
}) {
  const t = useT();
  return (
    <Text style={[type.heading, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>
      {unit ? t('mobile.act.quantityUnit', { quantity, unit }) : formatNumber(quantity)}
    </Text>
  );
}

function Identity({ palette, location }: Pick<StockProps, 'palette' | 'location'>) {
  const t = useT();
  const router = useRouter();
  const canLoad = useMay('warehouses:write');
  const { name, isDefault, vehicleId } = location;
  return (
    <Card palette={palette} style={styles.card}>
      <CardTitle
        palette={palette}
        title={name}
        detail={t(vehicleId ? 'mobile.warehouse.isVan' : 'mobile.warehouse.isUnit')}
      >
        {isDefault && <Badge palette={palette} label={t('warehouses.default')} />}
      </CardTitle>
      {vehicleId && (
        <View style={styles.buttons}>
          {canLoad && (
            <Button
              palette={palette}
              variant="quiet"
              style={styles.button}
              label={t('mobile.vanStock.loadTheVan')}
              onPress={() => router.navigate(`/vehicles/stock/${vehicleId}`)}
            />
          )}
          <Button
            palette={palette}
            variant="quiet"
            style={styles.button}
            label={t('mobile.warehouse.openVehicle')}
            onPress={() => router.navigate(`/vehicles/${vehicleId}`)}
          />
        </View>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { margin: spacing.lg, marginBottom: spacing.sm },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  button: { flexGrow: 1, flexBasis: 120 },
  caption: { paddingHorizontal: spacing.lg, paddingVertical: spacing.sm },
  empty: { minHeight: 120 },
});
