import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { Badge, formatCurrency, ListPage, ListRow, type Palette, useListView, usePalette } from '@/ui';
import {
  ESTIMATE_STATUSES,
  INVOICE_STATUSES,
  MONEY_SORTS,
  type MoneyDocument,
  type MoneyKind,
  useMoney,
} from './documents';
import { documentStatus } from './status';

const KINDS = {
  invoice: {
    statuses: INVOICE_STATUSES,
    right: 'invoices:write',
    search: 'mobile.money.searchPlaceholder',
    none: 'invoices.emptyState.none',
    first: 'invoices.emptyState.createFirst',
    add: 'invoices.newInvoice',
    form: '/invoice/new',
  },
  estimate: {
    statuses: ESTIMATE_STATUSES,
    right: 'estimates:write',
    search: 'common.lookup.kinds.customer',
    none: 'estimates.emptyState.none',
    first: 'estimates.emptyState.createFirst',
    add: 'estimates.dialog.newEstimate',
    form: '/estimate/new',
  },
} as const;

/** The business's estimates or its invoices. */
export function DocumentList({ kind }: { kind: MoneyKind }) {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const currency = useCurrency();
  const view = useListView('recent');
  const [status, setStatus] = useState('all');
  const { statuses, right, search, none, first, add, form } = KINDS[kind];
  const documents = useMoney(kind, { ...view, status });
  const canWrite = useMay(right);
  return (
    <ListPage
      palette={palette}
      view={view}
      read={documents}
      row={(document, isLast) => (
        <DocumentRow
          palette={palette}
          document={document}
          currency={currency}
          last={isLast}
          onPress={() => router.navigate(`/${kind}/${document.id}`)}
        />
      )}
      searchPlaceholder={t(search)}
      sorts={MONEY_SORTS}
      filters={[
        {
          label: t('common.status'),
          value: status,
          neutral: 'all',
          options: statuses.map(({ value, label }) => ({ value, label: t(label) })),
          onChange: setStatus,
        },
      ]}
      countOne={`mobile.money.${kind}.countOne`}
      countMany={`mobile.money.${kind}.countMany`}
      couldNotLoad={t(`mobile.money.${kind}.loadError`)}
      noMatch={t('mobile.money.noMatchHint')}
      empty={{ title: t(none), body: '' }}
      add={canWrite && { href: form, label: t(add), invitation: t(first) }}
    />
  );
}

interface DocumentRowProps {
  palette: Palette;
  document: MoneyDocument;
  currency: string;
  last: boolean;
  onPress: () => void;
}

export function DocumentRow({ palette, document, currency, last, onPress }: DocumentRowProps) {
  const t = useT();
  const { kind, number, status, customerName, totalCents, outstandingCents } = document;
  const { label, tone } = documentStatus(kind, status);
  return (
    <ListRow
      palette={palette}
      title={customerName === 'reports.unknownCustomer' ? t(customerName) : customerName}
      subtitle={number === null ? null : String(number)}
      trailing={<Badge palette={palette} label={t(label)} tone={tone} />}
      meta={
        outstandingCents
          ? t('mobile.money.amountDue', { amount: formatCurrency(outstandingCents, currency) })
          : formatCurrency(totalCents, currency)
      }
      last={last}
      onPress={onPress}
    />
  );
}
