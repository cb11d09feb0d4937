import { StyleSheet, Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { inEnglish, useT } from '@/data/translation';
import { formatCurrency, toCents } from '@/rules';
import { AmountField, IconButton, type Palette, spacing, type } from '@/ui';
import type { DraftLine } from './order-draft';

interface OrderLineRowProps {
  palette: Palette;
  line: DraftLine;
  onQuantity: (typed: string) => void;
  onRemove: () => void;
}

export function OrderLineRow({ palette, line, onQuantity, onRemove }: OrderLineRowProps) {
  const t = useT();
  const currency = useCurrency();
  const { description, quantity, unitCost } = line;
  const cost = formatCurrency(toCents(unitCost), currency);
  return (
    <View style={{ gap: spacing.xs }}>
      <View style={styles.line}>
        <Text numberOfLines={2} style={[type.body, styles.name, { color: palette.foreground }]}>
          {description}
        </Text>
        <View style={styles.quantity}>
          <AmountField
            fine
            selectTextOnFocus
            palette={palette}
            label={t('warehouses.transfer.quantity')}
            aria-label={t('mobile.vanStock.quantityOf', { name: description })}
            value={quantity}
            onChangeText={onQuantity}
          />
        </View>
        <IconButton
          palette={palette}
          icon="close"
          label={t('mobile.act.removeName', { name: description })}
          onPress={onRemove}
        />
      </View>
      {unitCost > 0 && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {inEnglish(
            `Last cost ${cost} each — the merchant charges what they charge on the day.`,
            `${t('priceBook.table.cost')}: ${cost}`,
          )}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.sm },
  name: { flex: 1, alignSelf: 'center' },
  quantity: { width: 88 },
});
