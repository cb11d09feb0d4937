import { useState } from 'react';
import { inEnglish, useT } from '@/data/translation';
import {
  Button,
  Card,
  describeError,
  ErrorText,
  Field,
  formatDate,
  type Palette,
  type Submit,
  SwitchRow,
  useSubmit,
  useWayBack,
} from '@/ui';
import { type Agreement, useCancelAgreement, useSetAutoRenew } from './agreements';

export function useAgreementActions({ id, customerId, autoRenew }: Agreement) {
  const t = useT();
  const write = useSetAutoRenew(id);
  const renew = useSubmit(write, {
    label: t('maintenancePlans.agreement.renewAutomatically'),
    done: (_answer, on) => ({
      title: t(`maintenancePlans.agreement.${on ? 'willRenew' : 'willNotRenew'}`),
      variant: 'success',
    }),
  });
  const cancel = useSubmit(useCancelAgreement(id), {
    label: t('maintenancePlans.agreement.cancelThePlan'),
    leave: useWayBack(`/customer/${customerId}`),
    done: () => ({ title: t('maintenancePlans.agreement.planCancelled'), variant: 'success' }),
  });
  // Without an answer it may have been done all the same.
  const problem = write.variables === autoRenew ? null : renew.problem;
  return { renew: { ...renew, problem }, cancel };
}

interface AgreementActionsProps extends ReturnType<typeof useAgreementActions> {
  palette: Palette;
  agreement: Agreement;
}

/** Whether it goes on by itself, and the way out of it. */
export function AgreementActions({ palette, agreement, renew, cancel }: AgreementActionsProps) {
  const t = useT();
  const { status, autoRenew, renewsOn } = agreement;
  return (
    <>
      {status === 'active' && (
        <Card palette={palette}>
          <SwitchRow
            palette={palette}
            label={renew.label}
            hint={inEnglish(
              `Off means it simply ends on ${formatDate(renewsOn, { year: 'always' })}.`,
              t('mobile.newAgreement.renewHint'),
            )}
            value={autoRenew}
            disabled={renew.busy}
            onChange={renew.send}
          />
          <ErrorText palette={palette} message={renew.problem && describeError(renew.problem)} />
        </Card>
      )}
      <Cancellation palette={palette} cancel={cancel} />
    </>
  );
}

function Cancellation({ palette, cancel }: { palette: Palette; cancel: Submit<string> }) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  const [reason, setReason] = useState('');
  if (!isOpen) {
    return <Button variant="quiet" palette={palette} label={cancel.label} onPress={() => setOpen(true)} />;
  }
  return (
    <Card palette={palette} title={cancel.label}>
      <Field
        palette={palette}
        label={t('mobile.agreement.why')}
        placeholder={t('maintenancePlans.agreement.cancelReasonPlaceholder')}
        hint={t('mobile.agreement.keptOnRecord')}
        autoFocus
        value={reason}
        onChangeText={setReason}
      />
      <Button
        variant="danger"
        palette={palette}
        label={cancel.label}
        busy={cancel.busy}
        onPress={() => cancel.send(reason)}
      />
      <Button
        variant="quiet"
        palette={palette}
        label={t('maintenancePlans.agreement.keepIt')}
        disabled={cancel.busy}
        onPress={() => setOpen(false)}
      />
      <ErrorText palette={palette} message={cancel.problem && describeError(cancel.problem)} />
    </Card>
  );
}
