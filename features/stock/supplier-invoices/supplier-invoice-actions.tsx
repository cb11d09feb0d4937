import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import type { MessageKey } from '@/i18n';
import {
  Button,
  DeleteButton,
  describeError,
  ErrorText,
  PageActions,
  type Palette,
  useSubmit,
  useWayBack,
} from '@/ui';
import {
  type SupplierInvoice,
  type SupplierInvoiceStatus,
  useRemoveSupplierInvoice,
  useSetSupplierInvoiceStatus,
} from './supplier-invoices';

interface SupplierInvoiceActionsProps {
  palette: Palette;
  bill: SupplierInvoice;
}

interface Step {
  to: SupplierInvoiceStatus;
  label: MessageKey;
  done: MessageKey;
  /** From where it makes no sense. */
  notFrom: readonly SupplierInvoiceStatus[];
}

const STEPS: readonly Step[] = [
  {
    to: 'paid',
    label: 'mobile.supplierBill.paidIt',
    done: 'mobile.supplierBill.markedPaid',
    notFrom: ['paid'],
  },
  {
    to: 'disputed',
    label: 'mobile.supplierBill.queryIt',
    done: 'mobile.supplierBill.markedQueried',
    notFrom: ['disputed'],
  },
  {
    to: 'awaiting_payment',
    label: 'mobile.supplierBill.stillToPay',
    done: 'mobile.supplierBill.backOnPile',
    notFrom: ['awaiting_payment', 'void'],
  },
  { to: 'void', label: 'mobile.supplierBill.voidIt', done: 'mobile.supplierBill.voided', notFrom: ['void'] },
];

export function SupplierInvoiceActions({ palette, bill }: SupplierInvoiceActionsProps) {
  const mayEdit = useMay('purchaseOrders:edit');
  const mayRemove = useMay('purchaseOrders:delete');
  return (
    <PageActions>
      {mayEdit && <StatusSteps palette={palette} bill={bill} />}
      {mayRemove && <RemoveBill palette={palette} bill={bill} />}
    </PageActions>
  );
}

function StatusSteps({ palette, bill: { id, status } }: SupplierInvoiceActionsProps) {
  const t = useT();
  const write = useSetSupplierInvoiceStatus(id);
  const change = useSubmit(write, {
    label: t('mobile.supplierBill.title'),
    done: (_answer, to) => ({
      title: t(STEPS.find((step) => step.to === to)?.done ?? 'common.saved'),
      variant: 'success',
    }),
  });
  // Without an answer it may have been done all the same.
  const problem = write.variables === status ? null : change.problem;
  return (
    <>
      {STEPS.filter(({ notFrom }) => !notFrom.includes(status)).map(({ to, label }) => (
        <Button
          key={to}
          palette={palette}
          variant={to === 'paid' ? 'primary' : 'quiet'}
          label={t(label)}
          busy={change.busy}
          onPress={() => change.send(to)}
        />
      ))}
      <ErrorText palette={palette} message={problem && describeError(problem)} />
    </>
  );
}

function RemoveBill({ palette, bill: { id } }: SupplierInvoiceActionsProps) {
  const t = useT();
  const goBack = useWayBack('/supplier-invoices');
  const remove = useSubmit(useRemoveSupplierInvoice(id), {
    label: t('mobile.supplierBill.removeIt'),
    leave: goBack,
    done: () => ({ title: t('mobile.supplierBill.removed') }),
  });
  return (
    <DeleteButton
      palette={palette}
      submit={remove}
      question={{
        title: t('mobile.supplierBill.removeTitle'),
        message: t('mobile.supplierBill.removeBody'),
        cancelLabel: t('maintenancePlans.agreement.keepIt'),
        confirmLabel: t('common.remove'),
      }}
    />
  );
}
