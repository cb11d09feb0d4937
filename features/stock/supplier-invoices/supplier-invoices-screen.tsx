import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import {
  Badge,
  Card,
  DetailRow,
  formatCurrency,
  formatDate,
  ListPage,
  ListRow,
  type Palette,
  PermittedScreen,
  ReadSection,
  spacing,
  tintOn,
  type,
  useListView,
  usePalette,
} from '@/ui';
import {
  SUPPLIER_INVOICE_STATUS,
  type SupplierInvoice,
  type SupplierInvoiceFilter,
  useOwed,
  useSupplierInvoices,
} from './supplier-invoices';

/** What suppliers want to be paid, each beside what was ordered. */
export function SupplierInvoicesScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('accounting.overview.supplierLine')}
      permission="purchaseOrders:read"
      refusal={t('mobile.supplierBill.noPermission')}
    >
      <SupplierInvoices />
    </PermittedScreen>
  );
}

const FILTERS = [
  { value: 'all', label: 'common.all', nothing: 'mobile.billList.empty' },
  {
    value: 'awaiting_payment',
    label: 'mobile.billList.toPay',
    nothing: 'mobile.billList.nothingWaiting',
  },
  { value: 'disputed', label: 'mobile.billList.queried', nothing: 'mobile.billList.noneQueried' },
  { value: 'paid', label: 'supplierInvoices.status.paid', nothing: 'mobile.billList.nonePaid' },
  { value: 'void', label: 'supplierInvoices.status.void', nothing: 'mobile.billList.noneVoid' },
] as const;

function SupplierInvoices() {
  const palette = usePalette();
  const t = useT();
  const view = useListView();
  const [filter, setFilter] = useState<SupplierInvoiceFilter>('all');
  const bills = useSupplierInvoices(filter, view.search);
  const nothing = FILTERS.find(({ value }) => value === filter)?.nothing ?? 'mobile.billList.empty';
  return (
    <ListPage
      palette={palette}
      view={view}
      read={bills}
      head={
        filter === 'all' || filter === 'awaiting_payment' ? (
          <Owed palette={palette} filter={filter} search={view.search} />
        ) : null
      }
      row={(bill, isLast) => (
        <BillRow palette={palette} bill={bill} withStatus={filter === 'all'} last={isLast} />
      )}
      foot={
        <Text
          style={[type.caption, { padding: spacing.lg, textAlign: 'center', color: palette.mutedForeground }]}
        >
          {t('mobile.billList.footnote')}
        </Text>
      }
      searchPlaceholder={t('mobile.billList.searchPlaceholder')}
      filters={[
        {
          label: t('activity.show'),
          value: filter,
          neutral: 'all',
          options: FILTERS.map(({ value, label }) => ({ value, label: t(label) })),
          onChange: (next) => setFilter(FILTERS.find(({ value }) => value === next)?.value ?? 'all'),
        },
      ]}
      couldNotLoad={t('mobile.dashboard.couldNotLoad')}
      noMatch={t(view.search === '' ? nothing : 'common.lookup.empty')}
      empty={{ title: t('mobile.billList.empty'), body: '' }}
    />
  );
}

interface OwedProps {
  palette: Palette;
  filter: SupplierInvoiceFilter;
  search: string;
}

function Owed({ palette, filter, search }: OwedProps) {
  const t = useT();
  const currency = useCurrency();
  return (
    <ReadSection rows palette={palette} read={useOwed(filter, search)}>
      {({ bills, totalCents, unmatched }) =>
        bills > 0 && (
          <Card palette={palette} title={t('reports.commission.owed')} style={{ margin: spacing.lg }}>
            <DetailRow numeric palette={palette} label={t('mobile.billList.bills')} value={String(bills)} />
            <DetailRow
              numeric
              palette={palette}
              label={t('common.total')}
              value={formatCurrency(totalCents, currency)}
            />
            {unmatched > 0 && (
              <Text style={[type.caption, { color: tintOn(palette, palette.warning) }]}>
                {unmatched === 1
                  ? t('mobile.billList.oneDoesNotMatch')
                  : t('mobile.billList.manyDoNotMatch', { count: unmatched })}
              </Text>
            )}
          </Card>
        )
      }
    </ReadSection>
  );
}

interface BillRowProps {
  palette: Palette;
  bill: SupplierInvoice;
  withStatus: boolean;
  last: boolean;
}

function BillRow({ palette, bill, withStatus, last }: BillRowProps) {
  const t = useT();
  const router = useRouter();
  const currency = useCurrency();
  const { id, supplierName, number, issuedOn, totalCents, status, match } = bill;
  const variance = match?.hasVariance ? match.varianceCents : 0;
  const { label, tone } = SUPPLIER_INVOICE_STATUS[status];
  return (
    <ListRow
      palette={palette}
      title={supplierName}
      subtitle={`${number} · ${formatDate(issuedOn)}`}
      trailing={
        variance !== 0 ? (
          <Badge
            palette={palette}
            label={`${variance > 0 ? '+' : ''}${formatCurrency(variance, currency)}`}
            tone={variance > 0 ? 'danger' : 'warning'}
          />
        ) : (
          withStatus && <Badge palette={palette} label={t(label)} tone={tone} />
        )
      }
      meta={formatCurrency(totalCents, currency)}
      last={last}
      onPress={() => router.navigate(`/supplier-invoices/${id}`)}
    />
  );
}
