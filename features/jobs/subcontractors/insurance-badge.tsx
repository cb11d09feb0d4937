import { Text, View } from 'react-native';
import { useBusinessTimezone } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { checkInsurance } from '@/rules';
import { Badge, dayStart, formatDate, Icon, type Palette, spacing, type, useToday } from '@/ui';

/** Judges a subcontractor's cover by its last day, on the business's own calendar. */
export function useInsuranceCheck() {
  const today = useToday(useBusinessTimezone());
  return (expiresOn: string | null) => checkInsurance(expiresOn, today);
}

export const insuranceDate = (day: string | null): string | null =>
  dayStart(day) && formatDate(day, { year: 'always' });

interface InsuranceBadgeProps {
  palette: Palette;
  expiresOn: string | null;
  /** For a row of a list: it tells only that something is wrong. */
  short?: boolean;
}

export function InsuranceBadge({ palette, expiresOn, short = false }: InsuranceBadgeProps) {
  const t = useT();
  const { status } = useInsuranceCheck()(expiresOn);
  const when = insuranceDate(expiresOn) ?? '';
  if (status === 'valid') {
    if (short) return null;
    return (
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing.xs }}>
        <Icon name="shield-checkmark-outline" size={16} color={palette.mutedForeground} />
        <Text style={[type.caption, { flexShrink: 1, color: palette.mutedForeground }]}>
          {t('mobile.subcontractor.coverTo', { when })}
        </Text>
      </View>
    );
  }
  const label = {
    expired: t('mobile.insurance.expiredOn', { when }),
    expiring: t('mobile.insurance.expiringOn', { when }),
    unknown: t('mobile.insurance.notRecorded'),
  }[status];
  const tone = status === 'expired' ? 'danger' : 'warning';
  if (short) return <Badge palette={palette} tone={tone} label={t('subcontractors.insurance')} />;
  return (
    <View style={{ alignItems: 'flex-start' }}>
      <Badge wide palette={palette} tone={tone} label={label} />
    </View>
  );
}
