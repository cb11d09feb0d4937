import { View } from 'react-native';
import { useT } from '@/data/translation';
import {
  AmountField,
  Button,
  Card,
  DiscardButton,
  ErrorText,
  type Palette,
  spacing,
  useEdits,
  useSubmit,
} from '@/ui';
import { NO_DOUBT, useStockDoubt } from '../stock-doubt';
import { numberIn } from '../typed-number';
import { useAdjustStock, useCatalogueItem } from './catalogue-item';
import type { StockedKind } from './kinds';

const NOTHING = { quantity: '', ...NO_DOUBT };

interface StockCardProps {
  palette: Palette;
  kind: StockedKind;
  id: string;
}

/** Stock that came in or went out without an order or a job. */
export function StockCard({ palette, kind, id }: StockCardProps) {
  const t = useT();
  const adjust = useAdjustStock(kind, id);
  const form = useEdits(NOTHING, adjust);
  const item = useCatalogueItem(kind, id);
  const doubt = useStockDoubt({
    read: item,
    write: adjust,
    form,
    item: { itemType: kind, itemId: id },
    name: String(item.data?.name ?? ''),
    onHand: (read) => Number(read?.quantity_on_hand ?? 0),
    say: (quantity) => t('mobile.catalogue.onHand', { quantity }),
  });
  const send = useSubmit(doubt.sender, {
    label: t('materials.form.stock'),
    done: ({ quantityOnHand: quantity }, change) => ({
      title: t(change > 0 ? 'mobile.catalogue.stockAdded' : 'mobile.catalogue.stockRemoved'),
      description: quantity === null ? undefined : t('mobile.catalogue.onHand', { quantity }),
      variant: 'success',
    }),
  });

  const quantity = numberIn(form.fields.quantity);
  const isBusy = send.busy || doubt.isLooking;
  const putInLabel = t('mobile.catalogue.putIn');
  const tookOutLabel = t('mobile.catalogue.tookOut');
  const half = { flexGrow: 1, flexBasis: 120 };
  return (
    <Card palette={palette} title={t('materials.form.stock')}>
      <AmountField
        fine
        palette={palette}
        label={t('warehouses.transfer.quantity')}
        placeholder="0"
        {...form.text('quantity')}
        editable={!send.busy}
      />
      <ErrorText palette={palette} message={doubt.problem} />
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
        <Button
          palette={palette}
          size="small"
          variant="quiet"
          style={half}
          label={tookOutLabel}
          disabled={quantity <= 0 || isBusy}
          onPress={() => doubt.onceSure(tookOutLabel, () => send.send(-quantity))}
        />
        <Button
          palette={palette}
          size="small"
          style={half}
          label={putInLabel}
          busy={isBusy}
          disabled={quantity <= 0}
          onPress={() => doubt.onceSure(putInLabel, () => send.send(quantity))}
        />
      </View>
      <DiscardButton palette={palette} submit={send} />
    </Card>
  );
}
