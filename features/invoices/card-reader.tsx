import { useQuery } from '@tanstack/react-query';
import { Text } from 'react-native';
import { dataOf, supabase } from '@/data/backend';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { HOUR_MS } from '@/rules';
import { Button, Card, describeError, formatCurrency, Loading, type Palette, type, useSubmit } from '@/ui';
import { settleReaderPayments, startReaderPayment } from './reader-payments';

/** Whether the business takes cards with a reader; false until that is known. */
export function useCardReaderEnabled(): boolean {
  const businessId = useSession().membership?.businessId ?? '';
  const { data } = useQuery({
    queryKey: ['card-reader-enabled', businessId],
    staleTime: HOUR_MS,
    enabled: businessId !== '',
    async queryFn() {
      const preferences = await supabase
        .from('business_preferences')
        .select('card_reader_enabled')
        .eq('business_id', businessId)
        .maybeSingle()
        .then(dataOf);
      return preferences?.card_reader_enabled === true;
    },
  });
  return data ?? false;
}

interface CardReaderPaymentProps {
  palette: Palette;
  invoiceId: string;
  /** In cents. */
  outstanding: number;
  currency: string;
  disabled: boolean;
  /** Something else comes first. */
  quiet: boolean;
}

/** Takes the whole balance with the reader's own app. */
export function CardReaderPayment(props: CardReaderPaymentProps) {
  const { palette, invoiceId, outstanding, currency, disabled, quiet } = props;
  const t = useT();
  const pay = useSubmit(
    {
      error: null,
      mutateAsync: (amountCents: number) =>
        startReaderPayment({ invoiceId, amountCents }).catch((problem: Error) => ({ problem })),
    },
    {
      label: t('invoices.readerPayment.button', { amount: formatCurrency(outstanding, currency) }),
      // The other app takes a moment to cover this one, and the button stays off until then.
      leave: () => undefined,
      done(start) {
        if ('problem' in start) return { title: describeError(start.problem), variant: 'error' };
        const isMissing = !start.started && start.reason === 'no-sumup-app';
        return isMissing ? { title: t('invoices.readerPayment.noApp'), variant: 'error' } : null;
      },
    },
  );
  return (
    <Card palette={palette} title={t('invoices.readerPayment.title')}>
      <Text style={[type.body, { color: palette.foreground }]}>{t('invoices.readerPayment.hint')}</Text>
      <Button
        variant={quiet ? 'quiet' : 'primary'}
        size="small"
        palette={palette}
        label={pay.label}
        busy={pay.busy}
        disabled={disabled}
        onPress={() => pay.send(outstanding)}
      />
    </Card>
  );
}

interface UnsettledPaymentProps {
  palette: Palette;
  /** The service could not be told yet. */
  hasFailed: boolean;
}

/** A card may have been charged: until that is on the invoice, nobody is asked for the money again. */
export function UnsettledPayment({ palette, hasFailed }: UnsettledPaymentProps) {
  const t = useT();
  return (
    <Card palette={palette} title={t('invoices.readerPayment.title')} tone={hasFailed ? 'warn' : 'default'}>
      {hasFailed ? (
        <>
          <Text style={[type.body, { color: palette.foreground }]}>
            {t('invoices.readerPayment.notRecorded')}
          </Text>
          <Button
            size="small"
            palette={palette}
            label={t('common.errorPage.retry')}
            onPress={() => void settleReaderPayments()}
          />
        </>
      ) : (
        <Loading palette={palette} />
      )}
    </Card>
  );
}
