import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { estimateTotals } from '@/rules';
import { Button, formatCurrency, type Palette, spacing } from '@/ui';
import type { BusinessTax } from '../business-tax';
import { CatalogueButton } from './catalogue-picker';
import {
  appendBlankLine,
  appendLines,
  chargedLines,
  type EditableLineItem,
  type EditableLines,
  hasUnclearLine,
  isDiscount,
  isTaxCharged,
  lineFromCatalogue,
  rowOf,
  toAmount,
} from './line-items';
import { LineRow } from './line-row';
import type { TaxTreatment } from './tax-treatment';
import { TotalRow } from './total-row';

type ChangeLines = (change: (items: EditableLines) => EditableLineItem[]) => void;

interface LineItemsEditorProps {
  palette: Palette;
  items: EditableLines;
  /** Gets what to do with the lines as they are by then. */
  onChange: ChangeLines;
  /** As typed, in major units. */
  discount: string;
  /** Absent while it is being read: no tax shows until then. */
  tax: BusinessTax | undefined;
  treatment?: TaxTreatment;
}

/** The priced lines of an estimate, an invoice or a template, and what they come to. */
export function LineItemsEditor(props: LineItemsEditorProps) {
  const { palette, items, onChange, discount, tax, treatment = 'standard' } = props;
  const t = useT();
  const currency = useCurrency();
  const change = useSteadyChange(onChange);
  const rates = tax?.rates ?? [];
  const taxed = isTaxCharged(tax, treatment) ? rates : null;

  const edit = (row: number, edited: Partial<EditableLineItem>) =>
    change((now) => now.map((item) => (rowOf(item) === row ? { ...item, ...edited } : item)));
  const remove = (row: number) => change((now) => now.filter((item) => rowOf(item) !== row));

  return (
    <View style={{ gap: spacing.lg }}>
      {items.map((item, index) => (
        <LineRow
          key={rowOf(item)}
          palette={palette}
          item={item}
          number={index + 1}
          currency={currency}
          taxed={taxed}
          onEdit={edit}
          onRemove={items.length > 1 ? remove : undefined}
        />
      ))}
      <View style={styles.buttons}>
        <CatalogueButton
          palette={palette}
          currency={currency}
          onPick={(choice) => change((now) => appendLines(now, [lineFromCatalogue(choice, rates)]))}
        />
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('mobile.lineItems.addBlank')}
          style={styles.button}
          onPress={() => change(appendBlankLine)}
        />
      </View>
      <Totals
        palette={palette}
        currency={currency}
        // Nobody reads a sum off numbers that can't be read.
        totals={
          hasUnclearLine(items) || !isDiscount(discount)
            ? null
            : estimateTotals(chargedLines(items, tax, treatment), toAmount(discount))
        }
      />
    </View>
  );
}

/** Stays the same function, so that a letter draws its own line anew and not two hundred others. */
function useSteadyChange(onChange: ChangeLines): ChangeLines {
  const latest = useRef(onChange);
  useLayoutEffect(() => {
    latest.current = onChange;
  });
  return (change) => latest.current(change);
}

interface TotalsProps {
  palette: Palette;
  currency: string;
  totals: ReturnType<typeof estimateTotals> | null;
}

function Totals({ palette, currency, totals }: TotalsProps) {
  const t = useT();
  const money = (cents: number | undefined) => (cents === undefined ? '–' : formatCurrency(cents, currency));
  return (
    <View style={{ gap: spacing.xs }}>
      <TotalRow
        palette={palette}
        label={t('common.lineItems.subtotal')}
        amount={money(totals?.subtotalCents)}
      />
      {totals && totals.taxCents > 0 && (
        <TotalRow palette={palette} label={t('common.tax')} amount={money(totals.taxCents)} />
      )}
      <TotalRow strong palette={palette} label={t('common.total')} amount={money(totals?.totalCents)} />
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  button: { flexGrow: 1, flexBasis: 120 },
});
