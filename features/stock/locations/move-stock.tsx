import { useRouter } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import {
  AmountField,
  Button,
  Chips,
  describeError,
  ErrorText,
  Field,
  type Palette,
  Sheet,
  spacing,
  type,
  useSubmit,
} from '@/ui';
import { useStockDoubt } from '../stock-doubt';
import { numberIn } from '../typed-number';
import { type StockLine, useStockAtLocation } from './location-stock';
import { useMoveStock, type Warehouse } from './warehouses';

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

  const [typed, setTyped] = useState('');
  const [chosenId, setChosenId] = useState(destinations[0]?.id);
  const [note, setNote] = useState('');
  const toWarehouseId = destinations.find(({ id }) => id === chosenId)?.id;
  const quantity = numberIn(typed);

  const moving = useMoveStock(from);
  const move = useSubmit(moving, {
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
  const sayOnHand = (left: number) =>
    unit
      ? t('mobile.catalogue.onHandUnit', { quantity: left, unit })
      : t('mobile.catalogue.onHand', { quantity: left });
  const doubt = useStockDoubt({ read: stock, write: moving, onHand: quantityIn, say: sayOnHand });
  const title = t('mobile.act.moveName', { name });
  return (
    <Sheet visible palette={palette} label={title} onClose={onClose}>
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
          value={typed}
          editable={!move.busy}
          onChangeText={setTyped}
        />
        {destinations.length > 0 ? (
          <Chips
            palette={palette}
            label={t('mobile.warehouse.whereTo')}
            options={destinations.map(({ id, name: place }) => ({ key: id, label: place }))}
            value={toWarehouseId ?? null}
            onChange={setChosenId}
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
          value={note}
          onChangeText={setNote}
        />
        {move.problem && (
          <ErrorText
            palette={palette}
            message={[describeError(move.problem), doubt.figure].filter(Boolean).join('\n')}
          />
        )}
        <View style={styles.buttons}>
          <Button
            palette={palette}
            variant="quiet"
            style={styles.button}
            label={t('common.cancel')}
            onPress={onClose}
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
                  ...(note.trim() !== '' && { note: note.trim() }),
                }),
              )
            }
          />
        </View>
        <Button
          palette={palette}
          variant="quiet"
          label={t('mobile.act.openName', { name })}
          onPress={() => {
            onClose();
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
