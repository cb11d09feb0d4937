import { useCurrency } from '@/data/business-settings';
import { inEnglish, useT } from '@/data/translation';
import { isUnclearAmount } from '@/rules';
import { AmountField, formatCurrency, formatDay, useEdits } from '@/ui';
import { EntryDay, isReading, LogForm, OdometerField, useEntryDay } from './log-form';
import { LogSection, type VehicleSectionProps } from './log-section';
import { useAddVehicleLog } from './vehicle-logs';
import { milesText } from './vehicle-look';

const EMPTY = { cost: '', gallons: '', odometerReading: '', filledAt: '' };

export function Fuel(props: VehicleSectionProps) {
  const { palette, vehicle } = props;
  const t = useT();
  const log = useAddVehicleLog(vehicle.id, 'fuel');
  const currency = useCurrency();
  const { fields, text, edit } = useEdits(EMPTY, log);
  const filled = useEntryDay(fields.filledAt, (filledAt) => edit({ filledAt }));
  const isClear =
    !isUnclearAmount(fields.cost) &&
    !isUnclearAmount(fields.gallons, { fine: true }) &&
    (fields.odometerReading.trim() === '' || isReading(fields.odometerReading));
  return (
    <LogSection
      {...props}
      kind="fuel"
      most={8}
      row={({ gallons, costCents, filledAt, miles }) => ({
        title:
          [
            gallons ? t('mobile.vehicle.gallonsCount', { count: gallons }) : '',
            costCents ? formatCurrency(costCents, currency) : '',
          ]
            .filter(Boolean)
            .join(' · ') || t('mobile.vehicle.fill'),
        subtitle: formatDay(filledAt),
        meta: miles ? milesText(t, miles) : null,
      })}
    >
      <LogForm
        palette={palette}
        write={log}
        label={t('vehicles.fuel.logFuel')}
        entry={isClear ? { ...fields, filledAt: filled.day } : null}
        logged={t('mobile.vehicle.fuelLogged')}
        day={filled}
      >
        <AmountField
          {...text('cost')}
          autoFocus
          palette={palette}
          label={t('vehicles.fuel.cost')}
          placeholder="82.40"
        />
        <AmountField {...text('gallons')} fine palette={palette} label={t('mobile.vehicle.gallons')} />
        <OdometerField
          {...text('odometerReading')}
          palette={palette}
          hint={inEnglish(
            "Optional. Moves the van's mileage on if it is the highest so far.",
            t('common.lineItems.optional'),
          )}
        />
        <EntryDay {...filled} palette={palette} label="mobile.vehicle.filledOnChange" />
      </LogForm>
    </LogSection>
  );
}
