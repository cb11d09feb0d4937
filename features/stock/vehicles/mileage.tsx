import { useState } from 'react';
import { useT } from '@/data/translation';
import { formatDay } from '@/ui';
import { EntryDay, isReading, LogForm, OdometerField, useEntryDay } from './log-form';
import { LogSection, type VehicleSectionProps } from './log-section';
import { useAddVehicleLog } from './vehicle-logs';
import { milesText } from './vehicle-look';

export function Mileage(props: VehicleSectionProps) {
  const { palette, vehicle } = props;
  const t = useT();
  const log = useAddVehicleLog(vehicle.id, 'mileage');
  const [odometerReading, setReading] = useState('');
  const read = useEntryDay();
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
        onLogged={() => {
          setReading('');
          read.setOpen(false);
        }}
      >
        <OdometerField
          palette={palette}
          placeholder={String(vehicle.currentMileage)}
          autoFocus
          value={odometerReading}
          onChangeText={setReading}
          // Only a warning: the last reading may have been the wrong one.
          error={isTooLow ? t('mobile.vehicle.mileageTooLow') : null}
        />
        <EntryDay {...read} palette={palette} label="mobile.vehicle.readOnChange" />
      </LogForm>
    </LogSection>
  );
}
