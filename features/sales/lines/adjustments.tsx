import type { ComponentProps, ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { AmountField, Card, Chip, type Palette, spacing, type } from '@/ui';
import type { BusinessTax } from '../business-tax';
import { isDiscount } from './line-items';
import { TAX_TREATMENTS, type TaxTreatment } from './tax-treatment';

interface AdjustmentsProps {
  palette: Palette;
  /** As typed, in major units. */
  discount: string;
  onDiscount: (typed: string) => void;
  tax: BusinessTax | undefined;
  /** Null while the member has not said how this document is taxed. */
  treatment: TaxTreatment | null;
  onTreatment: (treatment: TaxTreatment) => void;
  /** A further `SmallAmount`, beside the discount. */
  children?: ReactNode;
  /** Stands below the numbers. */
  hint?: string;
}

/** What changes the price of the work as a whole: a discount, and for a registered business the kind of tax. */
export function Adjustments(props: AdjustmentsProps) {
  const { palette, discount, onDiscount, tax, treatment, onTreatment, children, hint } = props;
  const t = useT();
  const label = t('common.lineItems.discountLabel');
  return (
    <Card palette={palette} title={t('mobile.quoteTemplate.adjustments')}>
      <View style={{ flexDirection: 'row', gap: spacing.md }}>
        <SmallAmount
          palette={palette}
          label={label}
          placeholder="0.00"
          error={isDiscount(discount) ? null : t('errors.validation.atLeast', { field: label, min: 0 })}
          value={discount}
          onChangeText={onDiscount}
        />
        {children}
      </View>
      {hint && <Text style={[type.caption, { color: palette.mutedForeground }]}>{hint}</Text>}
      {tax?.registered && (
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
          {TAX_TREATMENTS.map(({ value, label }) => (
            <Chip
              key={value}
              palette={palette}
              label={t(label)}
              selected={value === treatment}
              onPress={() => onTreatment(value)}
            />
          ))}
        </View>
      )}
    </Card>
  );
}

/** One of the short numbers that stand side by side. */
export const SmallAmount = (props: ComponentProps<typeof AmountField>) => (
  <View style={{ flex: 1 }}>
    <AmountField selectTextOnFocus {...props} style={{ textAlign: 'right', fontVariant: ['tabular-nums'] }} />
  </View>
);
