import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Button,
  confirmStep,
  DeleteButton,
  describeError,
  ErrorText,
  PageActions,
  type Palette,
  type,
  useSubmit,
  useWayBack,
} from '@/ui';
import { type PurchaseOrder, useSetPurchaseOrderStatus } from './purchase-orders';

interface OrderActionsProps {
  palette: Palette;
  order: PurchaseOrder;
}

/** Takes an order on its way: placed, arrived, or given up. */
export function OrderActions({ palette, order }: OrderActionsProps) {
  const t = useT();
  const mayEdit = useMay('purchaseOrders:edit');
  const mayCancel = useMay('purchaseOrders:delete');
  const goBack = useWayBack('/purchase-orders');
  // Here, since the button is gone before the page has closed.
  const cancel = useSubmit(useSetPurchaseOrderStatus(order.id), {
    label: t('mobile.purchaseOrder.cancelTitle'),
    leave: goBack,
    done: () => ({ title: t('mobile.purchaseOrder.cancelled') }),
  });
  const { status } = order;
  if (status === 'cancelled') return null;
  if (status === 'received') {
    return (
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.purchaseOrder.allDone')}
      </Text>
    );
  }
  return (
    <PageActions>
      {mayEdit && status === 'draft' && <Place palette={palette} order={order} />}
      {mayEdit && status === 'ordered' && <Receive palette={palette} order={order} />}
      {mayCancel && (
        <DeleteButton
          palette={palette}
          submit={{ ...cancel, send: () => cancel.send('cancelled') }}
          question={{
            title: t('mobile.purchaseOrder.cancelConfirm'),
            message: t('mobile.purchaseOrder.cancelBody'),
            cancelLabel: t('maintenancePlans.agreement.keepIt'),
            confirmLabel: t('mobile.purchaseOrder.cancelIt'),
          }}
        />
      )}
    </PageActions>
  );
}

function Place({ palette, order: { id } }: OrderActionsProps) {
  const t = useT();
  const place = useSubmit(useSetPurchaseOrderStatus(id), {
    label: t('mobile.purchaseOrder.markPlaced'),
    done: () => ({ title: t('purchaseOrders.status.ordered'), variant: 'success' }),
  });
  return (
    <>
      <Button palette={palette} label={place.label} busy={place.busy} onPress={() => place.send('ordered')} />
      <ErrorText palette={palette} message={place.problem && describeError(place.problem)} />
    </>
  );
}

function Receive({ palette, order: { id, lines, destination } }: OrderActionsProps) {
  const t = useT();
  const count = lines.filter(({ materialId }) => materialId).length;
  const receive = useSubmit(useSetPurchaseOrderStatus(id), {
    label: t('mobile.purchaseOrder.itArrived'),
    done: () => ({
      title: t('mobile.purchaseOrder.bookedIn'),
      description: count > 0 ? t('mobile.purchaseOrder.onTheShelf') : undefined,
      variant: 'success',
    }),
  });
  const warehouse = destination ?? t('mobile.purchaseOrder.defaultWarehouse');
  const whatHappens =
    count === 0
      ? t('mobile.purchaseOrder.noStockMoves')
      : t(count === 1 ? 'mobile.purchaseOrder.oneLineGoesOnShelf' : 'mobile.purchaseOrder.linesGoOnShelf', {
          count,
          warehouse,
        });
  return (
    <>
      <Button
        palette={palette}
        label={receive.label}
        busy={receive.busy}
        onPress={() =>
          confirmStep({
            title: t('mobile.purchaseOrder.everythingArrived'),
            message: whatHappens,
            cancelLabel: t('mobile.milestones.notYet'),
            confirmLabel: receive.label,
            onConfirm: () => receive.send('received'),
          })
        }
      />
      <ErrorText palette={palette} message={receive.problem && describeError(receive.problem)} />
    </>
  );
}
