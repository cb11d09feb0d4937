import { useT } from '@/data/translation';
import { formatDay, useEdits } from '@/ui';
import { EntryDay, isReading, LogForm, OdometerField, useEntryDay } from './log-form';
import { LogSection, type VehicleSectionProps } from './log-section';
import { useAddVehicleLog } from './vehicle-logs';
import { milesText } from './vehicle-look';

const EMPTY = { odometerReading: '', loggedAt: '' };

export function Mileage(props: VehicleSectionProps) {
  const { palette, vehicle } = props;
  const t = useT();
  const log = useAddVehicleLog(vehicle.id, 'mileage');
  const { fields, text, edit } = useEdits(EMPTY, log);
  const { odometerReading } = fields;
  const read = useEntryDay(fields.loggedAt, (loggedAt) => edit({ loggedAt }));
  const isComplete = isReading(odometerReading);
  const isTooLow = isComplete && Number(odometerReading) < vehicle.currentMileage;
  return (
    <LogSection
      {...props}
      kind="mileage"
      most={8}
      row={({ miles, loggedAt }) => ({ title: milesText(t, miles), subtitle: formatDay(loggedAt) })}
    >
      <LogForm
        palette={palette}
        write={log}
        label={t('vehicles.mileage.logMileage')}
        entry={isComplete ? { loggedAt: read.day, odometerReading } : null}
        logged={t('mobile.vehicle.mileageLogged')}
        day={read}
      >
        <OdometerField
          {...text('odometerReading')}
          palette={palette}
          placeholder={String(vehicle.currentMileage)}
          autoFocus
          // Only a warning: the last reading may have been the wrong one.
          error={isTooLow ? t('mobile.vehicle.mileageTooLow') : null}
        />
        <EntryDay {...read} palette={palette} label="mobile.vehicle.readOnChange" />
      </LogForm>
    </LogSection>
  );
}
