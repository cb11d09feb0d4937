import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { Card, type Palette, ReadSection, type } from '@/ui';
import { EntryRow, RemoveButton } from '../entry-row';
import { useVehicleHistory, type VehicleHistory } from './vehicle-history';
import type { Vehicle } from './vehicle-list';
import { type LogKind, useDeleteVehicleLog } from './vehicle-logs';

export interface VehicleSectionProps {
  palette: Palette;
  vehicle: Vehicle;
  canWrite: boolean;
}

interface RowLook {
  title: string;
  subtitle: string;
  badge?: ReactNode;
  meta?: string | null;
}

interface LogSectionProps<Kind extends LogKind> extends VehicleSectionProps {
  kind: Kind;
  /** How many of the newest are shown; without it all are. */
  most?: number;
  row: (entry: VehicleHistory[Kind][number]) => RowLook;
  /** The form that adds to it, for those who may. */
  children: ReactNode;
}

/** One of a vehicle's logs, the newest entry first. */
export function LogSection<Kind extends LogKind>(props: LogSectionProps<Kind>) {
  const { palette, vehicle, canWrite, kind, most, row, children } = props;
  const t = useT();
  return (
    <Card palette={palette} title={t(`vehicles.${kind}.title`)}>
      <ReadSection palette={palette} read={useVehicleHistory(vehicle.id)}>
        {(history) => {
          const entries: VehicleHistory[Kind][number][] = history[kind];
          return entries.length > 0 ? (
            <View>
              {entries.slice(0, most).map((entry) => (
                <LogRow
                  key={entry.id}
                  palette={palette}
                  vehicleId={vehicle.id}
                  kind={kind}
                  id={entry.id}
                  look={row(entry)}
                  canWrite={canWrite}
                />
              ))}
            </View>
          ) : (
            <Text style={[type.caption, { color: palette.mutedForeground }]}>
              {t(`vehicles.${kind}.empty`)}
            </Text>
          );
        }}
      </ReadSection>
      {canWrite && children}
    </Card>
  );
}

interface LogRowProps {
  palette: Palette;
  vehicleId: string;
  kind: LogKind;
  id: string;
  look: RowLook;
  canWrite: boolean;
}

function LogRow({ palette, vehicleId, kind, id, look, canWrite }: LogRowProps) {
  const t = useT();
  const deletion = useDeleteVehicleLog(vehicleId, kind);
  return (
    <EntryRow
      {...look}
      palette={palette}
      removal={
        canWrite && (
          <RemoveButton
            palette={palette}
            label={t('common.delete')}
            question={{
              title: t('mobile.vehicle.deleteEntry'),
              message: t('mobile.vehicle.deleteEntryBody'),
            }}
            write={deletion}
            id={id}
          />
        )
      }
    />
  );
}
