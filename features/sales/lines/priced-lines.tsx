import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import {
  calculateLineItemTotals,
  isGroupMember,
  isOptionalItem,
  type LineItem,
  type LineItemTotals,
  roundToCent,
  toCents,
} from '@/rules';
import { Card, formatCurrency, formatNumber, type Palette, spacing, type } from '@/ui';
import { TotalRow } from './total-row';

interface PricedLinesProps {
  palette: Palette;
  lines: readonly LineItem[];
  /** Those that the totals count; absent when they count all. */
  counted?: readonly LineItem[];
  /** The document's own, in major units. */
  discount: number;
  /** The document's own, for lines without one. */
  taxRate: number;
  totals: LineItemTotals;
  /** Further rows below the total. */
  children?: ReactNode;
}

/** What an estimate or an invoice is made of, and how its total comes about. */
export function PricedLines(props: PricedLinesProps) {
  const { palette, lines, counted = lines, discount, taxRate, totals, children } = props;
  const t = useT();
  const currency = useCurrency();
  const { subtotalCents, taxCents, totalCents } = totals;
  // A discount can't take off more than there is; without one, old invoices may be a cent apart.
  const discountCents = discount > 0 ? subtotalCents + taxCents - totalCents : 0;
  const percent = sharedTaxPercent(counted, taxRate);
  return (
    <Card palette={palette}>
      {lines.map((line, index) => (
        <LineOnPage
          // biome-ignore lint/suspicious/noArrayIndexKey: stored lines have no names of their own, and stay in order
          key={index}
          palette={palette}
          currency={currency}
          line={line}
          isCounted={counted.includes(line)}
        />
      ))}
      <View style={[styles.totals, { borderTopColor: palette.border }]}>
        <TotalRow
          palette={palette}
          label={t('common.lineItems.subtotal')}
          amount={formatCurrency(subtotalCents, currency)}
        />
        {discountCents > 0 && (
          <TotalRow
            palette={palette}
            label={t('common.lineItems.discountLabel')}
            amount={`− ${formatCurrency(discountCents, currency)}`}
          />
        )}
        {taxCents > 0 && (
          <TotalRow
            palette={palette}
            label={percent === null ? t('common.tax') : t('mobile.estimate.taxPercent', { percent })}
            amount={formatCurrency(taxCents, currency)}
          />
        )}
        <TotalRow
          strong
          palette={palette}
          label={t('common.total')}
          amount={formatCurrency(totalCents, currency)}
        />
        {children}
      </View>
    </Card>
  );
}

/** The rate that all taxed lines share, as it is written; null when they differ. */
function sharedTaxPercent(lines: readonly LineItem[], documentRate: number): string | null {
  const rates = lines.filter(({ taxable }) => taxable).map(({ taxRate }) => taxRate ?? documentRate);
  const percents = new Set(rates.filter((rate) => rate !== 0).map((rate) => roundToCent(rate * 100)));
  const [percent] = percents;
  if (percents.size !== 1 || percent === undefined) return null;
  return formatNumber(percent, Number.isInteger(percent) ? 0 : 2);
}

interface LineOnPageProps {
  palette: Palette;
  currency: string;
  line: LineItem;
  isCounted: boolean;
}

function LineOnPage({ palette, currency, line, isCounted }: LineOnPageProps) {
  const t = useT();
  const about = [
    `${formatNumber(line.quantity)} × ${formatCurrency(toCents(line.unitPrice), currency)}`,
    !line.taxable && t('mobile.invoice.noTax'),
    isGroupMember(line) ? line.optionGroup?.trim() : isOptionalItem(line) && t('common.lineItems.optional'),
  ];
  const ink = isCounted ? palette.foreground : palette.mutedForeground;
  return (
    <View style={styles.line}>
      <View style={{ flex: 1 }}>
        <Text style={[type.body, { color: ink }]}>{line.description}</Text>
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {about.filter(Boolean).join(' · ')}
        </Text>
      </View>
      <Text style={[type.body, { color: ink, fontVariant: ['tabular-nums'] }]}>
        {formatCurrency(calculateLineItemTotals([line]).subtotalCents, currency)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.md },
  totals: { gap: spacing.xs, paddingTop: spacing.md, borderTopWidth: StyleSheet.hairlineWidth },
});
