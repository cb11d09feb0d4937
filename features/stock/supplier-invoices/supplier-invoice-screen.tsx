import { useCurrency } from '@/data/business-settings';
import { inEnglish, useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Badge,
  Card,
  CardTitle,
  formatCurrency,
  formatDate,
  NotesCard,
  type Palette,
  RecordHeader,
  RecordPage,
  RecordScreen,
  usePalette,
} from '@/ui';
import { OrderedLines } from '../purchasing/ordered-lines';
import { AgainstOrder } from './against-order';
import { SupplierInvoiceActions } from './supplier-invoice-actions';
import { SUPPLIER_INVOICE_STATUS, type SupplierInvoice, useSupplierInvoice } from './supplier-invoices';

export function SupplierInvoiceScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('mobile.supplierBill.title')}
      permission="purchaseOrders:read"
      refusal={t('mobile.supplierBill.noPermission')}
      page={StoredBill}
    />
  );
}

function StoredBill({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const bill = useSupplierInvoice(id);
  return (
    <>
      {bill.data && <RecordHeader title={bill.data.number} />}
      <RecordPage
        palette={palette}
        read={bill}
        couldNotLoad={t('mobile.plan.loadError')}
        missing={{ body: t('mobile.gone.supplierInvoice') }}
      >
        {(known) => <Bill palette={palette} bill={known} />}
      </RecordPage>
    </>
  );
}

function Bill({ palette, bill }: { palette: Palette; bill: SupplierInvoice }) {
  const t = useT();
  const currency = useCurrency();
  const canChange = useMay(['purchaseOrders:edit', 'purchaseOrders:delete']);
  const { supplierName, status, number, issuedOn, dueOn, lines, taxCents, totalCents, notes } = bill;
  const { label, tone } = SUPPLIER_INVOICE_STATUS[status];
  const day = (key: string) => formatDate(key, { year: 'always' });
  const issued = inEnglish(`issued ${day(issuedOn)}`, t('documents.portal.issued', { date: day(issuedOn) }));
  const due = dueOn ? t('mobile.supplierBill.dueSuffix', { when: day(dueOn) }) : '';
  return (
    <>
      <Card palette={palette}>
        <CardTitle palette={palette} title={supplierName} detail={`${number} · ${issued}${due}`}>
          <Badge palette={palette} label={t(label)} tone={tone} />
        </CardTitle>
      </Card>
      <AgainstOrder palette={palette} match={bill.match} />
      <OrderedLines
        palette={palette}
        title={t('mobile.supplierBill.whatCharged')}
        lines={lines}
        sums={[
          ...(taxCents > 0 ? [{ label: t('common.tax'), value: formatCurrency(taxCents, currency) }] : []),
          { label: t('common.total'), value: formatCurrency(totalCents, currency) },
        ]}
      />
      <NotesCard palette={palette} notes={notes} />
      {canChange && <SupplierInvoiceActions palette={palette} bill={bill} />}
    </>
  );
}
