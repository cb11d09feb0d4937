import { useRouter } from 'expo-router';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import {
  AmountField,
  Button,
  Chips,
  DiscardButton,
  ErrorText,
  Field,
  type Palette,
  Sheet,
  spacing,
  type,
  useClosing,
  useEdits,
  useSubmit,
} from '@/ui';
import { NO_DOUBT, useStockDoubt } from '../stock-doubt';
import { numberIn } from '../typed-number';
import { type StockLine, useStockAtLocation } from './warehouse-stock';
import { useMoveStock, type Warehouse } from './warehouses';

const NOTHING = { quantity: '', toWarehouseId: '', note: '', ...NO_DOUBT };

interface MoveStockProps {
  palette: Palette;
  /** The location where it lies. */
  from: string;
  /** As it was when the member chose it. */
  line: StockLine;
  destinations: readonly Warehouse[];
  onClose: () => void;
}

/** Moves some of one item from a location to another. */
export function MoveStock({ palette, from, line, destinations, onClose }: MoveStockProps) {
  const t = useT();
  const router = useRouter();
  const { itemType, itemId, name, unit } = line;
  const stock = useStockAtLocation(from);
  const quantityIn = (lines: readonly StockLine[] = []) =>
    lines.find(({ id }) => id === line.id)?.quantityOnHand ?? 0;
  const onHand = quantityIn(stock.data);

  const sayOnHand = (left: number) =>
    unit
      ? t('mobile.catalogue.onHandUnit', { quantity: left, unit })
      : t('mobile.catalogue.onHand', { quantity: left });

  const moving = useMoveStock(from, itemId);
  const form = useEdits(NOTHING, moving);
  const { text, edit, fields } = form;
  const quantity = numberIn(fields.quantity);
  const note = fields.note.trim();
  const toWarehouseId = (destinations.find(({ id }) => id === fields.toWarehouseId) ?? destinations[0])?.id;
  const close = useClosing(moving, onClose);
  const doubt = useStockDoubt({
    read: stock,
    write: moving,
    form,
    item: { itemType, itemId },
    name,
    onHand: quantityIn,
    say: sayOnHand,
  });
  const move = useSubmit(doubt.sender, {
    label: t('mobile.warehouse.moveIt'),
    leave: onClose,
    done: (_answer, moved) => ({
      title: t('mobile.warehouse.moved'),
      description: unit
        ? t('mobile.warehouse.movedAmountUnit', { quantity: moved.quantity, unit, name })
        : t('mobile.warehouse.movedAmount', { quantity: moved.quantity, name }),
      variant: 'success',
    }),
  });
  const title = t('mobile.act.moveName', { name });
  return (
    <Sheet visible palette={palette} label={title} onClose={close}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        <View>
          <Text style={[type.heading, { color: palette.foreground }]}>{title}</Text>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {inEnglish(`${unit ? `${onHand} ${unit}` : onHand} here.`, sayOnHand(onHand))}
          </Text>
        </View>
        <AmountField
          fine
          palette={palette}
          label={t('warehouses.transfer.quantity')}
          placeholder="0"
          hint={quantity > onHand ? t('mobile.warehouse.notThatMuch') : null}
          {...text('quantity')}
          editable={!move.busy}
        />
        {destinations.length > 0 ? (
          <Chips
            palette={palette}
            label={t('mobile.warehouse.whereTo')}
            options={destinations.map(({ id, name: place }) => ({ key: id, label: place }))}
            value={toWarehouseId ?? null}
            onChange={(id) => edit({ toWarehouseId: id })}
          />
        ) : (
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {t('mobile.warehouse.nowhereToMove')}
          </Text>
        )}
        <Field
          palette={palette}
          label={t('documents.note')}
          placeholder={t('mobile.warehouse.notePlaceholder')}
          autoCapitalize="sentences"
          {...text('note')}
        />
        <ErrorText palette={palette} message={doubt.problem} />
        <View style={styles.buttons}>
          <Button
            palette={palette}
            variant="quiet"
            style={styles.button}
            label={t('common.cancel')}
            onPress={close}
          />
          <Button
            palette={palette}
            style={styles.button}
            label={move.label}
            busy={move.busy || doubt.isLooking}
            disabled={quantity <= 0 || quantity > onHand || !toWarehouseId}
            onPress={() =>
              toWarehouseId &&
              doubt.onceSure(move.label, () =>
                move.send({
                  itemType,
                  itemId,
                  toWarehouseId,
                  quantity,
                  availableAtSource: onHand,
                  ...(note !== '' && { note }),
                }),
              )
            }
          />
        </View>
        <DiscardButton palette={palette} submit={move} />
        <Button
          palette={palette}
          variant="quiet"
          label={t('mobile.act.openName', { name })}
          onPress={() => {
            close();
            router.navigate(`/catalogue/${itemType}/${itemId}`);
          }}
        />
      </ScrollView>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  form: { gap: spacing.md },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
});
