import { useRouter } from 'expo-router';
import { Text } from 'react-native';
import { readProblem } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import type { Translator } from '@/i18n';
import {
  Badge,
  Card,
  describeError,
  EmptyState,
  Fab,
  ListRow,
  type Palette,
  PermittedScreen,
  ReadPage,
  RefreshControl,
  Screen,
  type,
  usePalette,
  usePullToRefresh,
  useReadWhenShown,
} from '@/ui';
import { useDrivers } from './drivers';
import { useStockSummaries } from './warehouse-stock';
import { baseOf, useWarehouses, type Warehouse } from './warehouses';

/** Where the business keeps its stock: each store with the vans that load there. */
export function WarehousesScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('nav.warehouses')}
      permission="warehouses:read"
      refusal={t('mobile.warehouseList.noPermission')}
    >
      <Warehouses />
    </PermittedScreen>
  );
}

function Warehouses() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const locations = useWarehouses();
  const pull = usePullToRefresh(locations);
  const canWrite = useMay('warehouses:write');
  return (
    <ReadPage palette={palette} read={locations} couldNotLoad={t('mobile.dashboard.couldNotLoad')}>
      {(all) => (
        <>
          <Screen
            scroll
            palette={palette}
            centred={!all.some(isStore)}
            fab={canWrite}
            refreshControl={<RefreshControl palette={palette} {...pull} />}
          >
            {all.some(isStore) ? (
              <Stores palette={palette} all={all} />
            ) : (
              <EmptyState
                palette={palette}
                title={t('mobile.warehouseList.empty')}
                body={t('mobile.warehouseList.emptyHint')}
              />
            )}
          </Screen>
          {canWrite && (
            <Fab
              palette={palette}
              label={t('mobile.warehouseEdit.newTitle')}
              onPress={() => router.navigate('/warehouses/edit/new')}
            />
          )}
        </>
      )}
    </ReadPage>
  );
}

const isStore = ({ vehicleId }: Warehouse) => vehicleId === null;

function Stores({ palette, all }: { palette: Palette; all: readonly Warehouse[] }) {
  const t = useT();
  const router = useRouter();
  const stockOf = useStockFigures(t);
  const drivers = useDrivers();
  const vans = all.filter((each) => !isStore(each));
  return (
    <>
      {all.filter(isStore).map((store) => {
        const based = vans.filter((van) => baseOf(van, all) === store);
        return (
          <Card key={store.id} rows palette={palette}>
            <ListRow
              palette={palette}
              title={store.name}
              subtitle={stockOf(store.id)}
              trailing={store.isDefault && <Badge palette={palette} label={t('warehouses.default')} />}
              meta={
                based.length > 1
                  ? t('mobile.vehicleList.vanMany', { count: based.length })
                  : based.length === 1
                    ? t('mobile.vehicleList.vanOne')
                    : null
              }
              last={based.length === 0}
              onPress={() => router.navigate(`/warehouses/${store.id}`)}
            />
            {based.map((van, index) => (
              <ListRow
                key={van.id}
                palette={palette}
                title={van.name}
                subtitle={[t('warehouses.table.van'), drivers.get(van.vehicleId ?? ''), stockOf(van.id)]
                  .filter(Boolean)
                  .join(' · ')}
                last={index === based.length - 1}
                onPress={() => router.navigate(`/warehouses/${van.id}`)}
              />
            ))}
          </Card>
        );
      })}
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.warehouseList.vanHint')}
      </Text>
    </>
  );
}

/** How much lies at a location, in words; nothing before that is known, and the reason when it can't be read. */
function useStockFigures(t: Translator): (locationId: string) => string | undefined {
  const summaries = useStockSummaries();
  useReadWhenShown(summaries);
  const { data } = summaries;
  const problem = readProblem(summaries);
  return (locationId) => {
    if (!data) return problem ? describeError(problem) : undefined;
    const { items, units } = data.get(locationId) ?? { items: 0, units: 0 };
    if (units === 0) return t('mobile.warehouseList.emptyBadge');
    const itemsKey = items === 1 ? 'mobile.warehouseList.itemOne' : 'mobile.warehouseList.itemMany';
    return t('mobile.warehouseList.summary', { items: t(itemsKey, { count: items }), units });
  };
}
