import { Text } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import { roundHalfUp } from '@/rules';
import { Card, formatPercent, Meter, type Palette, tintOn, type } from '@/ui';
import type { AccountingOverview } from './accounting';
import { LostTax, SupplierBills } from './cost-rows';
import { AmountRow, Remark, ResultRow } from './rows';

export interface AccountingTabProps {
  palette: Palette;
  overview: AccountingOverview;
  currency: string;
}

/** What came in, what went out, and what is left. */
export function ProfitTab({ palette, overview, currency }: AccountingTabProps) {
  const t = useT();
  const { revenue, costs, labour, profit } = overview;
  const row = { palette, currency };
  const quiet = [type.caption, { color: palette.mutedForeground }];
  const isProfit = profit.profitCents >= 0;
  const result = t(isProfit ? 'accounting.overview.profit' : 'accounting.overview.loss');
  const margin = formatPercent(roundHalfUp(profit.marginPercent));
  return (
    <>
      {overview.payNeverConfigured && (
        <Remark
          palette={palette}
          title={t('mobile.accounting.noWages')}
          body={t('mobile.accounting.noWagesBody')}
        />
      )}
      <Card palette={palette} title={t('mobile.accounting.cameIn')}>
        <AmountRow
          {...row}
          label={t('mobile.accounting.invoicedCount', { count: revenue.invoiceCount })}
          cents={revenue.netCents}
        />
        <AmountRow {...row} label={t('accounting.vat.charged')} cents={revenue.taxCents} />
        <AmountRow {...row} label={t('mobile.accounting.paidSoFar')} cents={revenue.paidCents} />
        <AmountRow {...row} label={t('mobile.accounting.stillOwed')} cents={revenue.outstandingCents} />
      </Card>
      <Card palette={palette} title={t('mobile.accounting.wentOut')}>
        <AmountRow
          {...row}
          label={t('mobile.accounting.expensesCount', { count: costs.expenseCount })}
          cents={costs.expensesNetCents}
        />
        <SupplierBills {...row} costs={costs} />
        <AmountRow {...row} label={t('mobile.accounting.bookedToJobs')} cents={costs.jobExpensesCents} />
        <AmountRow {...row} label={t('mobile.accounting.wages')} cents={labour.totalCostCents} />
      </Card>
      <Card palette={palette} title={t('mobile.accounting.whatIsLeft')}>
        <AmountRow {...row} label={t('accounting.overview.revenueLine')} cents={profit.revenueNetCents} />
        <AmountRow {...row} label={t('mobile.accounting.allCosts')} cents={profit.costsCents} />
        <LostTax {...row} costs={costs} />
        <ResultRow
          {...row}
          label={result}
          cents={Math.abs(profit.profitCents)}
          color={tintOn(palette, isProfit ? palette.success : palette.destructive)}
        />
        {profit.revenueNetCents > 0 && (
          <>
            <Meter
              palette={palette}
              name={result}
              percent={Math.max(0, profit.marginPercent)}
              tone={isProfit ? 'good' : 'bad'}
            />
            <Text style={quiet}>
              {inEnglish(`${margin} margin`, `${t('accounting.overview.margin')}: ${margin}`)}
            </Text>
          </>
        )}
      </Card>
    </>
  );
}
