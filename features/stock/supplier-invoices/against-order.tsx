import { Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { type SupplierInvoiceMatch, type SupplierInvoiceMatchLine, toCents } from '@/rules';
import { Card, DetailRow, formatCurrency, type Palette, tintOn, type } from '@/ui';

interface AgainstOrderProps {
  palette: Palette;
  match: SupplierInvoiceMatch | null;
}

/** The bill beside the order that it settles, with every line that differs. */
export function AgainstOrder({ palette, match }: AgainstOrderProps) {
  const t = useT();
  const currency = useCurrency();
  const title = t('mobile.supplierBill.againstOrder');
  if (!match) {
    return (
      <Card palette={palette} title={title}>
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.supplierBill.noOrder')}
        </Text>
      </Card>
    );
  }
  const { orderedTotalCents, billedTotalCents, varianceCents, hasVariance, lines } = match;
  const amount = formatCurrency(Math.abs(varianceCents), currency);
  const [verdict, tint] = !hasVariance
    ? [t('mobile.supplierBill.allMatch'), palette.success]
    : varianceCents > 0
      ? [t('mobile.supplierBill.overchargedBy', { amount }), palette.destructive]
      : [t('mobile.supplierBill.underchargedBy', { amount }), palette.warning];
  return (
    <Card palette={palette} title={title}>
      <DetailRow
        numeric
        palette={palette}
        label={t('supplierInvoices.orderStatus.ordered')}
        value={formatCurrency(orderedTotalCents, currency)}
      />
      <DetailRow
        numeric
        palette={palette}
        label={t('supplierInvoices.import.match.billed')}
        value={formatCurrency(billedTotalCents, currency)}
      />
      <Text style={[hasVariance ? type.heading : type.body, { color: tintOn(palette, tint) }]}>
        {verdict}
      </Text>
      {lines
        .filter(({ kind }) => kind !== 'matched')
        .map((line) => (
          <Difference key={line.description} palette={palette} line={line} />
        ))}
    </Card>
  );
}

const KINDS = {
  matched: 'mobile.supplierBill.variance.matched',
  quantity: 'mobile.supplierBill.variance.quantity',
  price: 'mobile.supplierBill.variance.price',
  both: 'mobile.supplierBill.variance.both',
  not_billed: 'mobile.supplierBill.variance.notBilled',
  not_ordered: 'mobile.supplierBill.variance.notOrdered',
} as const satisfies Record<SupplierInvoiceMatchLine['kind'], MessageKey>;

function Difference({ palette, line }: { palette: Palette; line: SupplierInvoiceMatchLine }) {
  const t = useT();
  const currency = useCurrency();
  const { description, kind, ordered, billed } = line;
  const price = (unitCost: number) => formatCurrency(toCents(unitCost), currency);
  const one = ordered ?? billed;
  const detail =
    ordered && billed
      ? t('mobile.supplierBill.orderedAndBilled', {
          orderedQuantity: ordered.quantity,
          orderedPrice: price(ordered.unitCost),
          billedQuantity: billed.quantity,
          billedPrice: price(billed.unitCost),
        })
      : one &&
        t(ordered ? 'mobile.supplierBill.orderedOnly' : 'mobile.supplierBill.billedOnly', {
          quantity: one.quantity,
          price: price(one.unitCost),
        });
  return (
    <View style={{ gap: 2 }}>
      <Text style={[type.body, { color: palette.foreground }]}>{description}</Text>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t(KINDS[kind])}
        {detail}
      </Text>
    </View>
  );
}
