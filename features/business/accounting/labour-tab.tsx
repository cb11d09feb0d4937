import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { Card, DetailRow, formatCurrency, formatHours, Notice, type } from '@/ui';
import type { AccountingTabProps } from './profit-tab';
import { AmountRow, Remark, ResultRow } from './rows';

/** What the work cost. Who is paid what is for those alone who may see everybody's pay. */
export function LabourTab({ palette, overview: { labour }, currency }: AccountingTabProps) {
  const t = useT();
  const seesPay = useMay('payroll:read');
  const row = { palette, currency };
  if (labour.totalHours === 0 && labour.totalCostCents === 0) {
    return (
      <Notice
        palette={palette}
        title={t('mobile.accounting.nobodyClockedIn')}
        body={t('mobile.accounting.nobodyClockedInBody')}
      />
    );
  }
  return (
    <>
      {labour.hasMissingRates && (
        <Remark
          palette={palette}
          title={t('mobile.accounting.someHoursFree')}
          body={t('mobile.accounting.someHoursFreeBody')}
        />
      )}
      <Card palette={palette}>
        <DetailRow
          numeric
          palette={palette}
          label={t('accounting.labour.hours')}
          value={formatHours(labour.totalHours)}
        />
        <AmountRow {...row} label={t('mobile.accounting.hourlyPay')} cents={labour.hourlyCostCents} />
        <AmountRow {...row} label={t('accounting.labour.types.salary')} cents={labour.salaryCostCents} />
        <ResultRow {...row} label={t('common.total')} cents={labour.totalCostCents} />
      </Card>
      <Card palette={palette} title={t('mobile.accounting.perPerson')}>
        {seesPay ? (
          labour.lines.map(({ teamMemberId, name, hours, costCents, missingRate }) => (
            <DetailRow
              key={teamMemberId}
              palette={palette}
              label={`${name} · ${formatHours(hours)}`}
              value={missingRate ? t('accounting.labour.noRate') : formatCurrency(costCents, currency)}
              numeric={!missingRate}
            />
          ))
        ) : (
          <Text style={[type.body, { color: palette.mutedForeground }]}>
            {t('accounting.labour.noPermission')}
          </Text>
        )}
      </Card>
    </>
  );
}
