import { Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { isUnclearAmount, toCents } from '@/rules';
import {
  AmountField,
  DateRangePicker,
  Field,
  formatCurrency,
  formatDay,
  spacing,
  type,
  useEdits,
} from '@/ui';
import { EntryDay, LogForm, useEntryDay } from './log-form';
import { LogSection, type VehicleSectionProps } from './log-section';
import { useAddVehicleLog } from './vehicle-logs';

const EMPTY = { description: '', cost: '', nextServiceDueDate: '', performedAt: '' };

export function Maintenance(props: VehicleSectionProps) {
  const { palette, vehicle } = props;
  const t = useT();
  const log = useAddVehicleLog(vehicle.id, 'maintenance');
  const currency = useCurrency();
  const { fields, text, edit } = useEdits(EMPTY, log);
  const done = useEntryDay(fields.performedAt, (performedAt) => edit({ performedAt }));
  const isComplete = fields.description.trim() !== '' && !isUnclearAmount(fields.cost);
  const next = fields.nextServiceDueDate || null;
  return (
    <LogSection
      {...props}
      kind="maintenance"
      most={8}
      row={({ description, performedAt, nextServiceDueDate, cost }) => ({
        title: description,
        subtitle: [
          formatDay(performedAt),
          nextServiceDueDate && t('mobile.vehicle.nextService', { when: formatDay(nextServiceDueDate) }),
        ]
          .filter(Boolean)
          .join(' · '),
        meta: cost ? formatCurrency(toCents(cost), currency) : null,
      })}
    >
      <LogForm
        quiet
        palette={palette}
        write={log}
        label={t('vehicles.maintenance.logService')}
        entry={isComplete ? { ...fields, performedAt: done.day } : null}
        logged={t('mobile.vehicle.serviceLogged')}
        day={done}
      >
        <Field
          {...text('description')}
          autoFocus
          palette={palette}
          label={t('equipment.whatWasDone')}
          placeholder={t('mobile.vehicle.servicePlaceholder')}
        />
        <AmountField {...text('cost')} palette={palette} label={t('vehicles.fuel.cost')} />
        <EntryDay {...done} palette={palette} label="mobile.vehicle.doneOnChange" />
        <View style={{ gap: spacing.sm }}>
          <Text style={[type.label, { color: palette.foreground }]}>
            {t('mobile.vehicle.nextServiceDue')}
          </Text>
          <DateRangePicker
            single
            palette={palette}
            start={next}
            end={next}
            onChange={({ start }) => edit({ nextServiceDueDate: start })}
          />
        </View>
      </LogForm>
    </LogSection>
  );
}
