import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { PAYMENT_METHODS, type PaymentMethod } from '@/rules';
import {
  Card,
  Field,
  FormScreen,
  type Palette,
  PermittedScreen,
  ReadPage,
  SubmitFooter,
  TickRow,
  tintOn,
  type,
  useEdits,
  usePalette,
  useSubmit,
} from '@/ui';
import { type PaymentSettings, usePaymentSettings, useSavePaymentSettings } from './business-choices';

/** How customers may pay the business. */
export function PaymentsSettingsScreen() {
  const t = useT();
  return (
    <PermittedScreen title={t('settings.tabs.payments')} permission={['business:manage', 'invoices:read']}>
      <Payments />
    </PermittedScreen>
  );
}

function Payments() {
  const palette = usePalette();
  const t = useT();
  return (
    <ReadPage palette={palette} read={usePaymentSettings()} couldNotLoad={t('mobile.dashboard.couldNotLoad')}>
      {(settings) => <PaymentsForm palette={palette} settings={settings} />}
    </ReadPage>
  );
}

type Ticks = Record<PaymentMethod, boolean>;

const ticksOf = (accepted: readonly string[]) =>
  Object.fromEntries(PAYMENT_METHODS.map((method) => [method, accepted.includes(method)])) as Ticks;

/** The methods in stored order, the new ones behind; one that this app doesn't know stays. */
export function acceptedAfter(stored: readonly string[], ticks: Ticks): string[] {
  const isKept = (method: string) => ticks[method as PaymentMethod] ?? true;
  return [
    ...stored.filter(isKept),
    ...PAYMENT_METHODS.filter((method) => ticks[method] && !stored.includes(method)),
  ];
}

function PaymentsForm({ palette, settings }: { palette: Palette; settings: PaymentSettings }) {
  const t = useT();
  const { canManage } = settings;
  const save = useSubmit(useSavePaymentSettings(), {
    label: t('common.save'),
    done: () => ({ title: t('common.saved'), variant: 'success' }),
  });
  const form = useEdits({ ...ticksOf(settings.acceptedPaymentMethods), iban: settings.iban ?? '' }, save);
  const { iban, ...ticks } = form.fields;
  const acceptedPaymentMethods = acceptedAfter(settings.acceptedPaymentMethods, ticks);
  const quiet = [type.caption, { color: palette.mutedForeground }];
  return (
    <FormScreen
      palette={palette}
      footer={
        canManage ? (
          <SubmitFooter
            palette={palette}
            submit={save}
            input={{ acceptedPaymentMethods, iban: iban.trim() || null }}
          />
        ) : (
          <Text style={quiet}>{t('mobile.payments.ownerOnly')}</Text>
        )
      }
    >
      <Card palette={palette} title={t('settings.preferences.acceptedPaymentMethods')}>
        <Text style={quiet}>{t('mobile.payments.methodsHint')}</Text>
        {PAYMENT_METHODS.map((method) => (
          <TickRow
            key={method}
            palette={palette}
            label={t(`invoices.paymentMethod.${method}`)}
            ticked={ticks[method]}
            disabled={!canManage}
            onPress={() => form.edit({ [method]: !ticks[method] })}
          />
        ))}
        {acceptedPaymentMethods.length === 0 && (
          <Text style={[type.caption, { color: tintOn(palette, palette.warning) }]}>
            {t('mobile.payments.noneTicked')}
          </Text>
        )}
      </Card>
      <Card palette={palette} title={t('settings.preferences.bankTransferDetails')}>
        <Field
          {...form.text('iban')}
          palette={palette}
          label={t('settings.preferences.ibanLabel')}
          placeholder={t('mobile.payments.ibanPlaceholder')}
          hint={t('mobile.payments.ibanHint')}
          editable={canManage}
          autoCapitalize="characters"
          autoCorrect={false}
        />
      </Card>
    </FormScreen>
  );
}
