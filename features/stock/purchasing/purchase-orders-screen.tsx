import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Badge,
  Card,
  DetailRow,
  formatCurrency,
  formatDate,
  ListPage,
  ListRow,
  type Palette,
  PermittedScreen,
  ReadSection,
  spacing,
  useListView,
  usePalette,
} from '@/ui';
import {
  ORDER_STATUS,
  type PurchaseOrderStatus,
  type PurchaseOrderSummary,
  usePurchaseOrders,
  useStillToCome,
} from './purchase-orders';

export const SEES_ORDERS = ['purchaseOrders:read', 'purchaseOrders:create', 'purchaseOrders:edit'] as const;

export function PurchaseOrdersScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('purchaseOrders.title')}
      permission={SEES_ORDERS}
      refusal={t('mobile.orderList.noPermission')}
    >
      <PurchaseOrders />
    </PermittedScreen>
  );
}

const FILTERS = ['all', 'ordered', 'draft', 'received', 'cancelled'] as const;

const NOTHING = {
  all: 'purchaseOrders.emptyState.none',
  ordered: 'mobile.orderList.nothingOnOrder',
  draft: 'mobile.orderList.nothing.draft',
  received: 'mobile.orderList.nothing.received',
  cancelled: 'mobile.orderList.nothing.cancelled',
} as const;

function PurchaseOrders() {
  const palette = usePalette();
  const t = useT();
  const view = useListView();
  const [filter, setFilter] = useState<PurchaseOrderStatus | 'all'>('all');
  const orders = usePurchaseOrders(filter, view.search);
  const canCreate = useMay('purchaseOrders:create');
  const addLabel = t('mobile.newOrder.title');
  return (
    <ListPage
      palette={palette}
      view={view}
      read={orders}
      head={
        filter === 'all' || filter === 'ordered' ? (
          <StillToCome palette={palette} search={view.search} />
        ) : null
      }
      row={(order, isLast) => (
        <OrderRow palette={palette} order={order} withStatus={filter === 'all'} last={isLast} />
      )}
      searchPlaceholder={t('materials.supplier')}
      filters={[
        {
          label: t('activity.show'),
          value: filter,
          neutral: 'all',
          options: FILTERS.map((value) => ({
            value,
            label: t(value === 'all' ? 'common.all' : ORDER_STATUS[value].label),
          })),
          onChange: (value) => setFilter(FILTERS.find((each) => each === value) ?? 'all'),
        },
      ]}
      countOne="mobile.purchaseOrders.countOne"
      countMany="mobile.purchaseOrders.countMany"
      couldNotLoad={t('mobile.dashboard.couldNotLoad')}
      noMatch={t(view.search === '' ? NOTHING[filter] : 'common.lookup.empty')}
      empty={{ title: t(NOTHING.all), body: '' }}
      add={canCreate && { href: '/purchase-orders/new', label: addLabel, invitation: addLabel }}
    />
  );
}

/** Every order that has not arrived yet, also those further down the list. */
function StillToCome({ palette, search }: { palette: Palette; search: string }) {
  const t = useT();
  const currency = useCurrency();
  return (
    <ReadSection rows palette={palette} read={useStillToCome(search)}>
      {({ orders, totalCents }) =>
        orders > 0 && (
          <Card palette={palette} title={t('mobile.orderList.stillToCome')} style={{ margin: spacing.lg }}>
            <DetailRow
              numeric
              palette={palette}
              label={t('mobile.orderList.orders')}
              value={String(orders)}
            />
            <DetailRow
              numeric
              palette={palette}
              label={t('mobile.orderList.worth')}
              value={formatCurrency(totalCents, currency)}
            />
          </Card>
        )
      }
    </ReadSection>
  );
}

interface OrderRowProps {
  palette: Palette;
  order: PurchaseOrderSummary;
  withStatus: boolean;
  last: boolean;
}

function OrderRow({ palette, order, withStatus, last }: OrderRowProps) {
  const t = useT();
  const router = useRouter();
  const currency = useCurrency();
  const { id, supplierName, lines, createdAt, totalCents, status } = order;
  const { label, tone } = ORDER_STATUS[status];
  const countOfLines =
    lines.length === 1
      ? t('mobile.templateList.lineOne')
      : t('mobile.templateList.lineMany', { count: lines.length });
  return (
    <ListRow
      palette={palette}
      title={supplierName}
      subtitle={`${countOfLines} · ${formatDate(createdAt)}`}
      trailing={withStatus && <Badge palette={palette} label={t(label)} tone={tone} />}
      meta={formatCurrency(totalCents, currency)}
      last={last}
      onPress={() => router.navigate(`/purchase-orders/${id}`)}
    />
  );
}
