import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { Card } from '@/ui';
import type { AccountingTabProps } from './profit-tab';
import { AmountRow, Remark, ResultRow } from './rows';

const DIRECTIONS = new Map<string, MessageKey>([
  ['payable', 'mobile.accounting.toPay'],
  ['reclaimable', 'mobile.accounting.toReclaim'],
]);

/** What the business owes the tax office, or gets back. */
export function VatTab({ palette, overview, currency }: AccountingTabProps) {
  const t = useT();
  const { revenue, costs, vat } = overview;
  const row = { palette, currency };
  return (
    <>
      {vat.chargingWhileUnregistered && (
        <Remark
          palette={palette}
          title={t('mobile.accounting.taxNotRegistered')}
          body={t('mobile.accounting.taxNotRegisteredBody')}
        />
      )}
      {!vat.registered && !vat.chargingWhileUnregistered && (
        <Remark
          palette={palette}
          title={t('mobile.accounting.notRegistered')}
          body={t('mobile.accounting.notRegisteredBody')}
        />
      )}
      <Card palette={palette}>
        <AmountRow {...row} label={t('mobile.accounting.taxOnSales')} cents={vat.outputCents} />
        <AmountRow {...row} label={t('mobile.accounting.taxOnPurchases')} cents={vat.inputCents} />
        <ResultRow
          {...row}
          label={t(DIRECTIONS.get(vat.direction) ?? 'accounting.vat.nothingDue')}
          cents={vat.netCents}
        />
      </Card>
      <Card palette={palette} title={t('mobile.accounting.whereItCameFrom')}>
        <AmountRow {...row} label={t('mobile.accounting.chargedOnInvoices')} cents={revenue.taxCents} />
        {revenue.reverseChargedCents > 0 && (
          <AmountRow
            {...row}
            label={t('mobile.accounting.reverseCharged')}
            cents={revenue.reverseChargedCents}
          />
        )}
        <AmountRow
          {...row}
          label={t('mobile.accounting.reclaimableOnExpenses')}
          cents={costs.expensesReclaimableTaxCents}
        />
        <AmountRow {...row} label={t('mobile.accounting.onSupplierBills')} cents={costs.supplierTaxCents} />
      </Card>
    </>
  );
}
