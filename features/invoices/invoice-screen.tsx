import { Stack, useLocalSearchParams } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { useContactLinks } from '@/features/sales/contact-links';
import { PricedLines } from '@/features/sales/lines/priced-lines';
import { documentStatus } from '@/features/sales/money/status';
import { formatCurrency } from '@/rules';
import {
  Badge,
  Button,
  Card,
  DeleteButton,
  describeError,
  ErrorText,
  formatDate,
  type Palette,
  PermittedScreen,
  ReadPage,
  RefreshControl,
  Screen,
  spacing,
  type,
  usePalette,
  usePullToRefresh,
  useSubmit,
  useWayBack,
} from '@/ui';
import { CardReaderPayment, UnsettledPayment, useCardReaderEnabled } from './card-reader';
import { type InvoiceDetail, useDeleteInvoice, useInvoice, useSendInvoice } from './invoice';
import { Ledger } from './ledger';
import { useUnsettledPayment } from './reader-payments';
import { TakePayment, WriteOff } from './take-payment';
import { WhatItIsFor } from './what-it-is-for';

export function InvoiceScreen() {
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <PermittedScreen title={t('documents.invoice')} permission="invoices:read">
      <Invoice key={id} id={id} />
    </PermittedScreen>
  );
}

function Invoice({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const invoice = useInvoice(id);
  const pull = usePullToRefresh(invoice);
  return (
    <ReadPage
      palette={palette}
      read={invoice}
      couldNotLoad={t('mobile.invoice.loadError')}
      missing={{ title: t('mobile.invoice.loadError'), body: t('mobile.gone.invoice') }}
    >
      {(record) => (
        <Screen palette={palette} scroll refreshControl={<RefreshControl palette={palette} {...pull} />}>
          <InvoicePage palette={palette} invoice={record} />
        </Screen>
      )}
    </ReadPage>
  );
}

interface InvoiceProps {
  palette: Palette;
  invoice: InvoiceDetail;
}

function InvoicePage({ palette, invoice }: InvoiceProps) {
  const t = useT();
  const currency = useCurrency();
  const canWrite = useMay('invoices:write');
  const canTakeMoney = useMay('payments:process');
  const unsettled = useUnsettledPayment(invoice.id);
  const { number } = invoice;
  return (
    <>
      {number !== null && <Stack.Screen options={{ title: t('mobile.invoice.numbered', { number }) }} />}
      <Headline palette={palette} invoice={invoice} canWrite={canWrite} />
      <PricedLines
        palette={palette}
        lines={invoice.lineItems}
        taxRate={invoice.taxRate}
        totals={invoice.totals}
      />
      <WhatItIsFor palette={palette} invoice={invoice} />
      <Ledger palette={palette} invoice={invoice} currency={currency} canTakeMoney={canTakeMoney} />
      {canTakeMoney && invoice.status !== 'void' && (
        <MoneyCards palette={palette} invoice={invoice} unsettled={unsettled} />
      )}
      {canWrite && !unsettled && <DeleteInvoice palette={palette} invoice={invoice} />}
    </>
  );
}

interface MoneyCardsProps extends InvoiceProps {
  unsettled: ReturnType<typeof useUnsettledPayment>;
}

/** The ways to settle the balance. */
function MoneyCards({ palette, invoice, unsettled }: MoneyCardsProps) {
  const currency = useCurrency();
  const hasReader = useCardReaderEnabled();
  const { outstandingCents: outstanding, changedSince } = invoice;
  if (unsettled || changedSince === 'by card') {
    return <UnsettledPayment palette={palette} hasFailed={unsettled === 'failed'} />;
  }
  const common = {
    palette,
    invoiceId: invoice.id,
    outstanding,
    currency,
    disabled: changedSince !== undefined,
  };
  return (
    <>
      {outstanding > 0 && hasReader && <CardReaderPayment {...common} />}
      {outstanding > 0 && <TakePayment {...common} />}
      <WriteOff {...common} />
    </>
  );
}

function Headline({ palette, invoice, canWrite }: InvoiceProps & { canWrite: boolean }) {
  const t = useT();
  const { call } = useContactLinks();
  const { customer, status } = invoice;
  const { label, tone } = documentStatus('invoice', status);
  const phone = customer?.phone;
  const send = useSubmit(useSendInvoice(invoice.id), {
    label: t(status === 'draft' ? 'chat.room.send' : 'invoices.resend'),
    done: ({ sendError }) =>
      sendError === undefined
        ? { title: t('invoices.sentSuccess'), description: customer?.fullName, variant: 'success' }
        : { title: t('invoices.sentError'), description: sendError, variant: 'warning' },
  });
  return (
    <Card palette={palette}>
      <View style={styles.line}>
        <View style={{ flex: 1 }}>
          <Text style={[type.heading, { color: palette.foreground }]}>
            {customer?.fullName ?? t('reports.unknownCustomer')}
          </Text>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>{useDates(invoice)}</Text>
        </View>
        <Badge palette={palette} label={t(label)} tone={tone} />
      </View>
      <Owed palette={palette} invoice={invoice} />
      <View style={styles.buttons}>
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('dashboard.call')}
          disabled={!phone}
          style={styles.button}
          onPress={() => phone && void call(phone)}
        />
        {canWrite && (
          <Button
            size="small"
            palette={palette}
            label={send.label}
            busy={send.busy}
            style={styles.button}
            onPress={() => send.send()}
          />
        )}
      </View>
      <ErrorText palette={palette} message={send.problem && describeError(send.problem)} />
    </Card>
  );
}

function useDates({ createdAt, dueAt }: InvoiceDetail): string {
  const t = useT();
  const date = formatDate(createdAt, { year: 'always' });
  if (!dueAt) return t('mobile.invoice.raised', { date });
  const isSameYear = new Date(dueAt).getFullYear() === new Date(createdAt).getFullYear();
  const due = formatDate(dueAt, { year: isSameYear ? 'never' : 'always' });
  return t('mobile.invoice.raisedDue', { date, due });
}

function Owed({ palette, invoice }: InvoiceProps) {
  const t = useT();
  const currency = useCurrency();
  const { status, outstandingCents, totals } = invoice;
  const isOwed = outstandingCents > 0;
  const label = isOwed ? 'invoices.summary.balance' : 'invoices.paidInFull';
  return (
    <View>
      <Text style={[type.label, { color: palette.mutedForeground }]}>
        {t(status === 'void' ? 'common.total' : label)}
      </Text>
      <Text style={[type.title, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>
        {formatCurrency(isOwed ? outstandingCents : totals.totalCents, currency)}
      </Text>
    </View>
  );
}

function DeleteInvoice({ palette, invoice }: InvoiceProps) {
  const t = useT();
  const remove = useSubmit(useDeleteInvoice(invoice.id), {
    label: t('mobile.invoice.deleteTitle'),
    leave: useWayBack('/invoices'),
    done: () => ({ title: t('mobile.invoice.deleted') }),
    couldNot: t('mobile.invoice.deleteError'),
  });
  return (
    <View style={{ gap: spacing.sm }}>
      <DeleteButton
        palette={palette}
        submit={remove}
        question={{
          title: t('mobile.invoice.deleteTitle'),
          message: t('invoices.confirmDeleteMessage'),
          cancelLabel: t('mobile.common.keep'),
        }}
      />
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.invoice.deleteHint')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.md },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
});
