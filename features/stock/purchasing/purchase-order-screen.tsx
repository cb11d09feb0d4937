import { Text } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { inEnglish, useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import type { Translator } from '@/i18n';
import {
  Badge,
  Card,
  CardTitle,
  formatCurrency,
  formatDate,
  NotesCard,
  type Palette,
  RecordHeader,
  RecordPage,
  RecordScreen,
  type,
  usePalette,
} from '@/ui';
import { OrderActions } from './order-actions';
import { OrderedLines } from './ordered-lines';
import { ORDER_STATUS, type PurchaseOrder, usePurchaseOrder } from './purchase-orders';
import { SEES_ORDERS } from './purchase-orders-screen';

export function PurchaseOrderScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('mobile.purchaseOrder.title')}
      permission={SEES_ORDERS}
      refusal={t('mobile.purchaseOrder.noPermission')}
      page={StoredOrder}
    />
  );
}

function StoredOrder({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const order = usePurchaseOrder(id);
  return (
    <>
      {order.data && <RecordHeader title={order.data.supplierName} />}
      <RecordPage
        palette={palette}
        read={order}
        couldNotLoad={t('mobile.plan.loadError')}
        missing={{ body: t('mobile.gone.purchaseOrder') }}
      >
        {(known) => <Order palette={palette} order={known} />}
      </RecordPage>
    </>
  );
}

function Order({ palette, order }: { palette: Palette; order: PurchaseOrder }) {
  const t = useT();
  const currency = useCurrency();
  const canChange = useMay(['purchaseOrders:edit', 'purchaseOrders:delete']);
  const { supplierName, status, destination, notes, totalCents, lines } = order;
  const { label, tone } = ORDER_STATUS[status];
  return (
    <>
      <Card palette={palette}>
        <CardTitle palette={palette} title={supplierName} detail={progressOf(order, t)}>
          <Badge palette={palette} label={t(label)} tone={tone} />
        </CardTitle>
      </Card>
      <OrderedLines
        palette={palette}
        title={t('mobile.purchaseOrder.whatOrdered')}
        lines={lines}
        sums={[{ label: t('common.total'), value: formatCurrency(totalCents, currency) }]}
      >
        {destination && (
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {inEnglish(`Goes into ${destination}.`, `${t('mobile.newOrder.whereItGoes')}: ${destination}`)}
          </Text>
        )}
      </OrderedLines>
      <NotesCard palette={palette} notes={notes} />
      {canChange && <OrderActions palette={palette} order={order} />}
    </>
  );
}

function progressOf({ status, receivedAt, orderedAt }: PurchaseOrder, t: Translator): string {
  const when = (at: string) => formatDate(at, { month: 'long', year: 'never' });
  if (status === 'cancelled') return t('mobile.purchaseOrder.progressCancelled');
  if (receivedAt) return t('mobile.purchaseOrder.progressArrived', { when: when(receivedAt) });
  if (orderedAt) return t('mobile.purchaseOrder.progressPlaced', { when: when(orderedAt) });
  return t('mobile.purchaseOrder.progressNotPlaced');
}
