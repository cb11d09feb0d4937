import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { formatCurrency, type Palette, type } from '@/ui';
import type { AccountingOverview } from './accounting';
import { AmountRow } from './rows';

interface CostRowProps {
  palette: Palette;
  costs: AccountingOverview['costs'];
  currency: string;
}

export function SupplierBills({ palette, costs, currency }: CostRowProps) {
  const t = useT();
  const label = t('mobile.accounting.supplierBillsCount', { count: costs.supplierInvoiceCount });
  return <AmountRow palette={palette} currency={currency} label={label} cents={costs.supplierNetCents} />;
}

/** All amounts are before tax; what nobody gives back of that is a cost too. */
export function LostTax({ palette, costs, currency }: CostRowProps) {
  const t = useT();
  const cents =
    costs.totalCostCents - costs.expensesNetCents - costs.supplierNetCents - costs.jobExpensesCents;
  if (cents <= 0) return null;
  return (
    <Text style={[type.caption, { color: palette.mutedForeground }]}>
      {t('accounting.overview.irrecoverableTax', { amount: formatCurrency(cents, currency) })}
    </Text>
  );
}
