import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { Badge, DateRangePicker, Field, formatDay, spacing, type, useEdits, useToday } from '@/ui';
import { LogForm } from './log-form';
import { LogSection, type VehicleSectionProps } from './log-section';
import { useAddVehicleLog } from './vehicle-logs';

const EMPTY = { provider: '', policyNumber: '', coverageEndsAt: '' };

export function Insurance(props: VehicleSectionProps) {
  const { palette, vehicle } = props;
  const t = useT();
  const log = useAddVehicleLog(vehicle.id, 'insurance');
  const { fields, text, edit } = useEdits(EMPTY, log);
  const today = useToday();
  const end = fields.coverageEndsAt || null;
  return (
    <LogSection
      {...props}
      kind="insurance"
      row={({ provider, policyNumber, coverageEndsAt }) => ({
        title: [provider, policyNumber].filter(Boolean).join(' · '),
        subtitle: t('mobile.vehicle.coverEnds', { when: formatDay(coverageEndsAt) }),
        // The last day is still covered.
        badge: coverageEndsAt < today && (
          <Badge palette={palette} label={t('vehicles.insurance.expired')} tone="danger" />
        ),
      })}
    >
      <LogForm
        quiet
        palette={palette}
        write={log}
        label={t('vehicles.insurance.addPolicy')}
        entry={fields.provider.trim() && end ? fields : null}
        logged={t('mobile.vehicle.policyAdded')}
      >
        <Field
          {...text('provider')}
          palette={palette}
          label={t('vehicles.insurance.provider')}
          autoCapitalize="words"
        />
        <Field
          {...text('policyNumber')}
          palette={palette}
          label={t('vehicles.insurance.policyNumber')}
          autoCapitalize="characters"
          autoCorrect={false}
        />
        <View style={{ gap: spacing.sm }}>
          <Text style={[type.label, { color: palette.foreground }]}>
            {t('vehicles.insurance.coverageEndsAt')}
          </Text>
          <DateRangePicker
            single
            palette={palette}
            start={end}
            end={end}
            onChange={({ start }) => edit({ coverageEndsAt: start })}
          />
        </View>
      </LogForm>
    </LogSection>
  );
}
