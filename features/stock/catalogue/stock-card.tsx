import { useState } from 'react';
import { View } from 'react-native';
import { useT } from '@/data/translation';
import { AmountField, Button, Card, describeError, ErrorText, type Palette, spacing, useSubmit } from '@/ui';
import { isReadSince } from '../read-since';
import { numberIn } from '../typed-number';
import { useAdjustStock, useCatalogueItem } from './catalogue-item';
import type { CatalogueKind } from './kinds';

interface StockCardProps {
  palette: Palette;
  kind: CatalogueKind;
  id: string;
}

/** Stock that came in or went out without an order or a job. */
export function StockCard({ palette, kind, id }: StockCardProps) {
  const t = useT();
  const [typed, setTyped] = useState('');
  const adjust = useAdjustStock(kind, id);
  const send = useSubmit(adjust, {
    label: t('materials.form.stock'),
    leave: () => setTyped(''),
    done: ({ quantityOnHand: quantity }, change) => ({
      title: t(change > 0 ? 'mobile.catalogue.stockAdded' : 'mobile.catalogue.stockRemoved'),
      description: quantity === null ? undefined : t('mobile.catalogue.onHand', { quantity }),
      variant: 'success',
    }),
  });

  const item = useCatalogueItem(kind, id);
  const onHand = isReadSince(item, adjust) ? item.data?.quantity_on_hand : undefined;

  const quantity = numberIn(typed);
  const half = { flexGrow: 1, flexBasis: 120 };
  return (
    <Card palette={palette} title={t('materials.form.stock')}>
      <AmountField
        fine
        palette={palette}
        label={t('warehouses.transfer.quantity')}
        placeholder="0"
        value={typed}
        editable={!send.busy}
        onChangeText={setTyped}
      />
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
        <Button
          palette={palette}
          size="small"
          variant="quiet"
          style={half}
          label={t('mobile.catalogue.tookOut')}
          disabled={quantity <= 0 || send.busy}
          onPress={() => send.send(-quantity)}
        />
        <Button
          palette={palette}
          size="small"
          style={half}
          label={t('mobile.catalogue.putIn')}
          busy={send.busy}
          disabled={quantity <= 0}
          onPress={() => send.send(quantity)}
        />
      </View>
      {send.problem && (
        <ErrorText
          palette={palette}
          message={[
            describeError(send.problem),
            typeof onHand === 'number' && t('mobile.catalogue.onHand', { quantity: onHand }),
          ]
            .filter(Boolean)
            .join('\n')}
        />
      )}
    </Card>
  );
}
