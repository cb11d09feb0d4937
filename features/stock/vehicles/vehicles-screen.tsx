import { useRouter } from 'expo-router';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Button,
  Card,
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
} from '@/ui';
import { useVehicles, type Vehicle } from './vehicle-list';
import { milesText, VehicleStatusBadge } from './vehicle-look';
import { useMyVehicle } from './vehicle-record';

export function VehiclesScreen() {
  const t = useT();
  return (
    <PermittedScreen title={t('nav.vehicles')} permission="fleet:read">
      <Vehicles />
    </PermittedScreen>
  );
}

function Vehicles() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const canWrite = useMay('fleet:write');
  const vehicles = useVehicles();
  const pull = usePullToRefresh(vehicles);
  const myId = useMyVehicle().data?.id;
  const addNew = () => router.navigate('/vehicles/edit/new');
  return (
    <ReadPage palette={palette} read={vehicles} couldNotLoad={t('mobile.vehicleList.loadError')}>
      {(all) => {
        const mine = all.filter(({ id }) => id === myId);
        const others = all.filter(({ id }) => id !== myId);
        return (
          <>
            <Screen
              palette={palette}
              scroll
              centred={all.length === 0}
              fab={canWrite}
              refreshControl={<RefreshControl palette={palette} {...pull} />}
            >
              {mine.length > 0 && <VehicleCard palette={palette} title={t('nav.myVan')} vehicles={mine} />}
              {all.length > 0 ? (
                <VehicleCard
                  palette={palette}
                  title={mine.length > 0 ? t('mobile.vehicleList.theRest') : undefined}
                  vehicles={others}
                  none={t('mobile.vehicleList.nothingElse')}
                />
              ) : (
                <EmptyState
                  palette={palette}
                  title={t('vehicles.emptyState')}
                  body=""
                  action={
                    canWrite && (
                      <Button palette={palette} label={t('vehicles.addFirstVehicle')} onPress={addNew} />
                    )
                  }
                />
              )}
            </Screen>
            {canWrite && <Fab palette={palette} label={t('vehicles.newVehicle')} onPress={addNew} />}
          </>
        );
      }}
    </ReadPage>
  );
}

interface VehicleCardProps {
  palette: Palette;
  /** None for the only card of the page, whose header says it. */
  title?: string;
  vehicles: Vehicle[];
  /** Says that there are none. */
  none?: string;
}

function VehicleCard({ palette, title, vehicles, none }: VehicleCardProps) {
  return (
    <Card palette={palette} title={title} rows={vehicles.length > 0}>
      {vehicles.length > 0 ? (
        <View>
          {vehicles.map((vehicle, place) => (
            <VehicleRow
              key={vehicle.id}
              palette={palette}
              vehicle={vehicle}
              last={place === vehicles.length - 1}
            />
          ))}
        </View>
      ) : (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{none}</Text>
      )}
    </Card>
  );
}

interface VehicleRowProps {
  palette: Palette;
  vehicle: Vehicle;
  last: boolean;
}

function VehicleRow({ palette, vehicle, last }: VehicleRowProps) {
  const t = useT();
  const router = useRouter();
  const { id, name, make, model, licensePlate, status, currentMileage } = vehicle;
  const kind = [make, model].filter(Boolean).join(' ');
  return (
    <ListRow
      palette={palette}
      title={name}
      subtitle={[kind, licensePlate].filter(Boolean).join(' · ')}
      trailing={status !== 'active' && <VehicleStatusBadge palette={palette} status={status} />}
      meta={currentMileage > 0 ? milesText(t, currentMileage) : null}
      last={last}
      onPress={() => router.navigate(`/vehicles/${id}`)}
    />
  );
}
