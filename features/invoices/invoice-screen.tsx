import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { useDocumentDays } from '@/features/sales/documents/document-days';
import { DocumentHeadline } from '@/features/sales/documents/document-headline';
import { PricedLines } from '@/features/sales/lines/priced-lines';
import {
  DeleteButton,
  type Palette,
  RecordHeader,
  RecordPage,
  RecordScreen,
  type Submit,
  usePalette,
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
  return <RecordScreen title={t('documents.invoice')} permission="invoices:read" page={Invoice} />;
}

function Invoice({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  // The page may learn that the invoice is gone, and hide the button, before the answer comes.
  const remove = useSubmit(useDeleteInvoice(id), {
    label: t('mobile.invoice.deleteTitle'),
    leave: useWayBack('/invoices'),
    done: () => ({ title: t('mobile.invoice.deleted') }),
    couldNot: t('mobile.invoice.deleteError'),
  });
  return (
    <RecordPage
      palette={palette}
      read={useInvoice(id)}
      couldNotLoad={t('mobile.invoice.loadError')}
      missing={{ body: t('mobile.gone.invoice') }}
    >
      {(record) => <InvoicePage palette={palette} invoice={record} remove={remove} />}
    </RecordPage>
  );
}

interface InvoiceProps {
  palette: Palette;
  invoice: InvoiceDetail;
}

function InvoicePage({ palette, invoice, remove }: InvoiceProps & { remove: Submit<void> }) {
  const t = useT();
  const currency = useCurrency();
  const canWrite = useMay('invoices:write');
  const canTakeMoney = useMay('payments:process');
  const unsettled = useUnsettledPayment(invoice.id);
  const { number, status, customer } = invoice;
  const send = useSubmit(useSendInvoice(invoice.id), {
    label: t(status === 'draft' ? 'chat.room.send' : 'invoices.resend'),
    done: ({ sendError }) =>
      sendError === undefined
        ? { title: t('invoices.sentSuccess'), description: customer?.fullName, variant: 'success' }
        : { title: t('invoices.sentError'), description: sendError, variant: 'warning' },
  });
  return (
    <>
      {number !== null && <RecordHeader title={t('mobile.invoice.numbered', { number })} />}
      <DocumentHeadline
        palette={palette}
        kind="invoice"
        status={status}
        customer={customer}
        dates={useDates(invoice)}
        amount={useAmount(invoice)}
        send={canWrite ? send : null}
      />
      <PricedLines
        palette={palette}
        lines={invoice.lineItems}
        discount={invoice.discount}
        taxRate={invoice.taxRate}
        totals={invoice.totals}
      />
      <WhatItIsFor palette={palette} invoice={invoice} />
      <Ledger palette={palette} invoice={invoice} currency={currency} canTakeMoney={canTakeMoney} />
      {canTakeMoney && status !== 'void' && (
        <MoneyCards palette={palette} invoice={invoice} unsettled={unsettled} />
      )}
      {canWrite && !unsettled && <DeleteInvoice palette={palette} remove={remove} />}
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
  // A draft is sent first.
  const isDraft = invoice.status === 'draft';
  return (
    <>
      {outstanding > 0 && hasReader && <CardReaderPayment {...common} quiet={isDraft} />}
      <TakePayment {...common} quiet={isDraft || hasReader} />
      <WriteOff {...common} />
    </>
  );
}

function useDates({ createdAt, dueAt }: InvoiceDetail): string {
  const t = useT();
  const { made: date, end: due } = useDocumentDays(createdAt, dueAt);
  return due ? t('mobile.invoice.raisedDue', { date, due }) : t('mobile.invoice.raised', { date });
}

/** What is still to be paid, or what it was about once nothing is. */
function useAmount({ status, outstandingCents, totals }: InvoiceDetail) {
  const t = useT();
  if (outstandingCents > 0) return { label: t('invoices.summary.balance'), cents: outstandingCents };
  return { label: t(status === 'void' ? 'common.total' : 'invoices.paidInFull'), cents: totals.totalCents };
}

function DeleteInvoice({ palette, remove }: { palette: Palette; remove: Submit<void> }) {
  const t = useT();
  return (
    <DeleteButton
      palette={palette}
      submit={remove}
      hint={t('mobile.invoice.deleteHint')}
      question={{
        title: t('mobile.invoice.deleteTitle'),
        message: t('invoices.confirmDeleteMessage'),
        cancelLabel: t('mobile.common.keep'),
      }}
    />
  );
}
