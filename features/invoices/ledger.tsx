import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useBusinessTimezone } from '@/data/business-settings';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { ask } from '@/platform/dialogs';
import { PAYMENT_METHODS, reducesBalance, toCents } from '@/rules';
import {
  Button,
  Card,
  DetailRow,
  describeError,
  ErrorText,
  formatCurrency,
  formatDate,
  formatTime,
  Icon,
  type IconName,
  type Palette,
  type Submit,
  spacing,
  Touch,
  textIsLarge,
  touch,
  type,
  useSubmit,
} from '@/ui';
import { type InvoiceDetail, type InvoicePayment, useRefundPayment } from './invoice';

interface LedgerProps {
  palette: Palette;
  invoice: InvoiceDetail;
  currency: string;
  canTakeMoney: boolean;
}

/** What has been paid, given back and written off, the newest first. */
export function Ledger({ palette, invoice, currency, canTakeMoney }: LedgerProps) {
  const t = useT();
  const [opened, setOpened] = useState<string | null>(null);
  const { payments, paidCents } = invoice;
  const refund = useSubmit(useRefundPayment(invoice.id), {
    label: t('customers.detail.invoices.refundLabel'),
    done: (_answer, { amount }) => ({
      title: t('invoices.payments.refundSuccess'),
      description: formatCurrency(toCents(amount), currency),
      variant: 'success',
    }),
  });
  return (
    <Card
      palette={palette}
      title={t('invoices.payments.title')}
      action={
        paidCents > 0 && (
          <Text style={[type.label, styles.figures, { color: palette.foreground }]}>
            {formatCurrency(paidCents, currency)}
          </Text>
        )
      }
    >
      {payments.length === 0 && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('invoices.payments.none')}</Text>
      )}
      {payments.map((payment) => (
        <Entry
          key={payment.id}
          palette={palette}
          payment={payment}
          refunded={payments.find(({ id }) => id === payment.refundOfPaymentId)}
          currency={currency}
          isOpen={payment.id === opened}
          onToggle={() => setOpened(payment.id === opened ? null : payment.id)}
          refund={canTakeMoney && payment.refundable > 0 ? refund : null}
          disabled={invoice.changedSince !== undefined}
        />
      ))}
      <ErrorText palette={palette} message={refund.problem && describeError(refund.problem)} />
    </Card>
  );
}

const KINDS: Record<string, { label: MessageKey; icon: IconName }> = {
  refund: { label: 'customers.detail.invoices.refundLabel', icon: 'arrow-undo-outline' },
  reversal: { label: 'customers.detail.invoices.reversalLabel', icon: 'arrow-undo-outline' },
  credit: { label: 'customers.detail.invoices.creditLabel', icon: 'remove-circle-outline' },
};
const PAYMENT = { label: 'customers.detail.invoices.paymentLabel', icon: 'cash-outline' } as const;

interface EntryProps {
  palette: Palette;
  payment: InvoicePayment;
  /** The payment that it gives back, if the ledger knows it. */
  refunded: InvoicePayment | undefined;
  currency: string;
  isOpen: boolean;
  onToggle: () => void;
  /** Gives the payment back; null when there is nothing to give or no right to. */
  refund: Submit<{ paymentId: string; amount: number }> | null;
  /** What is left to give back is about to change. */
  disabled: boolean;
}

function Entry(props: EntryProps) {
  const { palette, payment, refunded, currency, isOpen, onToggle, refund, disabled } = props;
  const t = useT();
  const { label, icon } = KINDS[payment.kind] ?? PAYMENT;
  const isGone = reducesBalance(payment.kind);
  const amount = formatCurrency(toCents(payment.amount), currency);
  const method = useMethodName(payment.method);
  const timeZone = useBusinessTimezone();
  const large = textIsLarge();
  const about = [formatDate(payment.paidAt, { year: 'always', timeZone }), payment.reference, payment.notes];

  const askToRefund = async ({ send, label: go }: NonNullable<typeof refund>) => {
    const how = t(
      payment.throughStripe ? 'invoices.payments.refundViaStripe' : 'invoices.payments.refundManual',
    );
    const answer = await ask(go, how, [
      { value: 'cancel', label: t('common.cancel'), kind: 'cancel' },
      { value: 'go', label: go, kind: 'destructive' },
    ]);
    if (answer === 'go') send({ paymentId: payment.id, amount: payment.refundable });
  };

  const sum = (
    <Text style={[type.body, styles.figures, { color: isGone ? palette.destructive : palette.foreground }]}>
      {isGone ? `− ${amount}` : amount}
    </Text>
  );
  return (
    <View style={{ gap: spacing.sm }}>
      <Touch
        aria-expanded={isOpen}
        aria-label={t('mobile.invoice.ledgerRowLabel', { kind: t(label), amount })}
        onPress={onToggle}
        style={styles.head}
      >
        <Icon name={icon} size={20} color={palette.mutedForeground} />
        <View style={{ flex: 1 }}>
          <Text style={[type.body, { color: palette.foreground }]}>
            {payment.kind === 'payment' && method ? t('mobile.invoice.paymentBy', { method }) : t(label)}
          </Text>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {about.filter(Boolean).join(' · ')}
          </Text>
          {/* Beside it, a long word would break. */}
          {large && sum}
        </View>
        {!large && sum}
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color={palette.mutedForeground} />
      </Touch>
      {isOpen && (
        <View style={styles.details}>
          <Details
            palette={palette}
            payment={payment}
            refunded={refunded}
            currency={currency}
            method={method}
          />
        </View>
      )}
      {refund && (
        <Button
          inline
          variant="quiet"
          size="small"
          palette={palette}
          label={refund.label}
          busy={refund.busy}
          disabled={disabled}
          style={styles.refund}
          // How much can be given back stands in the opened entry.
          onPress={() => (isOpen ? void askToRefund(refund) : onToggle())}
        />
      )}
    </View>
  );
}

interface DetailsProps extends Pick<EntryProps, 'palette' | 'payment' | 'refunded' | 'currency'> {
  method: string | null;
}

function Details({ palette, payment, refunded, currency, method }: DetailsProps) {
  const t = useT();
  const money = (amount: number) => formatCurrency(toCents(amount), currency);
  const timeZone = useBusinessTimezone();
  const when = `${formatDate(payment.paidAt, { year: 'always', timeZone })}, ${formatTime(payment.paidAt, { timeZone })}`;
  const refundOf = refunded
    ? t('mobile.invoice.refundOfValue', {
        amount: money(refunded.amount),
        date: formatDate(refunded.paidAt, { year: 'never', timeZone }),
      })
    : t('mobile.invoice.someEarlierPayment');
  const rows: [label: string, value: string | null | false][] = [
    [t('automations.builder.when'), when],
    [t('mobile.invoice.how'), method],
    [t('invoices.recordPayment.reference'), payment.reference],
    ['Stripe', payment.stripeReference],
    [t('mobile.invoice.refundOf'), payment.refundOfPaymentId !== null && refundOf],
    [t('mobile.invoice.stillRefundable'), payment.kind === 'payment' && money(payment.refundable)],
  ];
  return (
    <>
      {rows.map(
        ([label, value]) => value && <DetailRow key={label} palette={palette} label={label} value={value} />,
      )}
      {payment.notes && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{payment.notes}</Text>
      )}
    </>
  );
}

/** A method that the business no longer knows keeps the name under which it was stored. */
function useMethodName(method: string | null): string | null {
  const t = useT();
  const known = PAYMENT_METHODS.find((one) => one === method);
  return known ? t(`invoices.paymentMethod.${known}`) : method;
}

const INDENT = 20 + spacing.md;

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: touch.min },
  figures: { fontVariant: ['tabular-nums'] },
  details: { marginLeft: INDENT, gap: spacing.xs },
  refund: { marginLeft: INDENT },
});
