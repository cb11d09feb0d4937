import { Stack, useLocalSearchParams } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { useDraft } from '@/data/sending/use-draft';
import { inEnglish, useT } from '@/data/translation';
import { EmptyState, type Palette, PermittedScreen, ReadPage, Screen, usePalette } from '@/ui';
import { useVehicles } from '../vehicles/vehicle-list';
import { baseOf, useWarehouses, type Warehouse } from '../warehouses/warehouses';
import { VanStock } from './van-stock';

/** Loads a van from a stock location, or puts back what is left on it. */
export function VanStockScreen() {
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  const name = useVehicles().data?.find((vehicle) => vehicle.id === id)?.name;
  return (
    <>
      <Stack.Screen
        options={{
          headerShown: true,
          title: name ? t('mobile.vanStock.titleFor', { name }) : t('mobile.vanStock.title'),
        }}
      />
      <PermittedScreen permission="warehouses:write" refusal={t('mobile.warehouse.noPermission')}>
        <Locations key={id} vehicleId={id} vanName={name ?? inEnglish('the van', '…')} />
      </PermittedScreen>
    </>
  );
}

function Locations({ vehicleId, vanName }: { vehicleId: string; vanName: string }) {
  const palette = usePalette();
  const t = useT();
  const locations = useWarehouses();
  const { data, isFetchedAfterMount, isError } = locations;

  // A load must not leave the shelf that the van was based at when the phone last looked.
  const [start, setStart] = useState<{ placeId: string | undefined }>();
  if (!start && data && isFetchedAfterMount && !isError) {
    setStart({ placeId: placesFor(vehicleId, data)[0]?.id });
  }
  const read = start ? locations : { ...locations, data: undefined, isPending: !isError };
  return (
    <ReadPage palette={palette} read={read} couldNotLoad={t('mobile.vanStock.loadError')}>
      {(all) => {
        const van = vanLocation(vehicleId, all);
        const places = placesFor(vehicleId, all);
        if (van && start?.placeId) {
          return (
            <VanStock
              palette={palette}
              van={van}
              vanName={vanName}
              places={places}
              firstPlaceId={start.placeId}
            />
          );
        }
        return (
          <Screen palette={palette} centred>
            {van ? (
              <EmptyState
                palette={palette}
                title={t('mobile.vanStock.nowhereToTake')}
                body={t('mobile.vanStock.nowhereToTakeBody')}
              />
            ) : (
              <NoLocation palette={palette} vehicleId={vehicleId} />
            )}
          </Screen>
        );
      }}
    </ReadPage>
  );
}

/** Whatever was on the van's list can't be loaded any more, and nobody has to be reminded of it. */
function NoLocation({ palette, vehicleId }: { palette: Palette; vehicleId: string }) {
  const t = useT();
  const list = useDraft({ place: `pick-list:${vehicleId}`, initial: [] });
  const note = useDraft({ place: `pick-note:${vehicleId}`, initial: '' });
  const letGo = useEffectEvent(() => {
    list.drop();
    note.drop();
  });
  useEffect(() => letGo(), []);
  return (
    <EmptyState
      palette={palette}
      title={t('mobile.vanStock.noLocation')}
      body={t('mobile.vanStock.noLocationBody')}
    />
  );
}

const vanLocation = (vehicleId: string, all: readonly Warehouse[]) =>
  all.find((location) => location.vehicleId === vehicleId);

/** Where the van can be loaded from: first its base, then all other locations by name. */
function placesFor(vehicleId: string, all: readonly Warehouse[]): Warehouse[] {
  const van = vanLocation(vehicleId, all);
  const base = van && baseOf(van, all);
  const others = all.filter((location) => location !== van && location !== base);
  others.sort((one, other) => one.name.localeCompare(other.name));
  return base && base !== van ? [base, ...others] : others;
}
