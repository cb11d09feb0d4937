import { Stack, useLocalSearchParams } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { formatCurrency } from '@/rules';
import {
  Badge,
  Card,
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
} from '@/ui';
import { OrderedLines } from '../purchasing/ordered-lines';
import { AgainstOrder } from './against-order';
import { BillActions } from './bill-actions';
import { BILL_STATUS, type SupplierInvoice, useSupplierInvoice } from './supplier-bills';

export function SupplierInvoiceScreen() {
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <PermittedScreen
      title={t('mobile.supplierBill.title')}
      permission="purchaseOrders:read"
      refusal={t('mobile.supplierBill.noPermission')}
    >
      <StoredBill key={id} id={id} />
    </PermittedScreen>
  );
}

function StoredBill({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const bill = useSupplierInvoice(id);
  const pull = usePullToRefresh(bill);
  const couldNotLoad = t('mobile.plan.loadError');
  return (
    <>
      {bill.data && <Stack.Screen options={{ title: bill.data.number }} />}
      <ReadPage
        palette={palette}
        read={bill}
        couldNotLoad={couldNotLoad}
        missing={{ title: couldNotLoad, body: t('mobile.gone.supplierInvoice') }}
      >
        {(known) => (
          <Screen scroll palette={palette} refreshControl={<RefreshControl palette={palette} {...pull} />}>
            <Bill palette={palette} bill={known} />
          </Screen>
        )}
      </ReadPage>
    </>
  );
}

function Bill({ palette, bill }: { palette: Palette; bill: SupplierInvoice }) {
  const t = useT();
  const currency = useCurrency();
  const canChange = useMay(['purchaseOrders:edit', 'purchaseOrders:delete']);
  const { supplierName, status, number, issuedOn, dueOn, lines, taxCents, totalCents, notes } = bill;
  const { label, tone } = BILL_STATUS[status];
  const day = (key: string) => formatDate(key, { year: 'always' });
  const due = dueOn ? t('mobile.supplierBill.dueSuffix', { when: day(dueOn) }) : '';
  return (
    <>
      <Card palette={palette}>
        <View style={styles.title}>
          <Text style={[type.title, styles.name, { color: palette.foreground }]}>{supplierName}</Text>
          <Badge palette={palette} label={t(label)} tone={tone} />
        </View>
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {`${number} · issued ${day(issuedOn)}${due}`}
        </Text>
      </Card>
      <AgainstOrder palette={palette} match={bill.match} />
      <OrderedLines
        palette={palette}
        title={t('mobile.supplierBill.whatCharged')}
        lines={lines}
        sums={[
          ...(taxCents > 0 ? [{ label: t('common.tax'), value: formatCurrency(taxCents, currency) }] : []),
          { label: t('common.total'), value: formatCurrency(totalCents, currency) },
        ]}
      />
      {notes?.trim() && (
        <Card palette={palette} title={t('common.notes')}>
          <Text selectable style={[type.body, { color: palette.foreground }]}>
            {notes}
          </Text>
        </Card>
      )}
      {canChange && <BillActions palette={palette} bill={bill} />}
    </>
  );
}

const styles = StyleSheet.create({
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
  name: { flexGrow: 1, flexShrink: 1 },
});
