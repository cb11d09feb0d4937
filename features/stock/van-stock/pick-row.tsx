import { StyleSheet, Text, TextInput, View } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import { amountText, readAmount } from '@/rules';
import {
  controlEdge,
  formatNumber,
  Icon,
  type Palette,
  radius,
  spacing,
  Touch,
  tintOn,
  touch,
  type,
  withDecimalMark,
} from '@/ui';
import { availableOf, type PickLine } from './pick-list';

interface PickRowProps {
  palette: Palette;
  line: PickLine;
  /** As the member has set it, also before the service knows. */
  quantity: number;
  picked: boolean;
  /** What stands in the field while the member types. */
  typed: string | null;
  /** Where it goes back to; null when it goes onto the van. */
  place: string | null;
  /** Nothing can be changed at the moment. */
  deaf: boolean;
  last: boolean;
  onType: (text: string) => void;
  onTyped: () => void;
  onStep: (by: 1 | -1) => void;
  onTick: (picked: boolean) => void;
}

/** An item on the shelf: how many of it go with the member, and whether they have them in hand. */
export function PickRow(props: PickRowProps) {
  const { palette, line, quantity, picked, typed, place, deaf, last, onType, onTyped, onStep, onTick } =
    props;
  const t = useT();
  const { name, sku, barcode, unit, heldByOthers } = line;
  const available = availableOf(line);
  const atDestination = formatNumber(line.atDestination);
  const codes = [sku, barcode].filter(Boolean).join(' · ');
  const quiet = [type.caption, { color: palette.mutedForeground }];
  const isFixed = deaf || picked;
  const isUnclear = typed !== null && typed.trim() !== '' && readAmount(typed, { fine: true }) === null;
  return (
    <View style={[styles.row, !last && [styles.divided, { borderBottomColor: palette.border }]]}>
      <View style={styles.facts}>
        <View style={styles.name}>
          <Text numberOfLines={2} style={[type.heading, { color: palette.foreground }]}>
            {name}
          </Text>
          {codes !== '' && <Text style={quiet}>{codes}</Text>}
        </View>
        <View style={styles.stock}>
          <Text
            style={[
              type.label,
              { color: available === 0 ? tintOn(palette, palette.destructive) : palette.foreground },
            ]}
          >
            {[formatNumber(available), unit].filter(Boolean).join(' ')}
          </Text>
          <Text style={[quiet, styles.end]}>
            {place === null
              ? inEnglish(`${atDestination} on van`, `${t('vehicles.pick.onVan')}: ${atDestination}`)
              : `${place}: ${atDestination}`}
          </Text>
          {heldByOthers > 0 && (
            <Text style={[quiet, styles.end]}>
              {inEnglish(
                `${heldByOthers} on other lists`,
                t('vehicles.pick.heldByOthers', { count: heldByOthers }),
              )}
            </Text>
          )}
        </View>
      </View>
      <View style={[styles.stepper, { borderColor: controlEdge(palette) }]}>
        <Step
          palette={palette}
          sign="−"
          label={t('mobile.vanStock.oneFewer', { name })}
          disabled={isFixed || quantity <= 0}
          onPress={() => onStep(-1)}
        />
        <TextInput
          aria-label={t('mobile.vanStock.quantityOf', { name })}
          inputMode="decimal"
          selectTextOnFocus
          editable={!isFixed}
          value={withDecimalMark(typed ?? amountText(quantity))}
          onChangeText={onType}
          onBlur={onTyped}
          style={[
            type.heading,
            styles.part,
            styles.quantity,
            {
              borderColor: controlEdge(palette),
              color: isUnclear ? tintOn(palette, palette.destructive) : palette.foreground,
              backgroundColor: isFixed ? palette.muted : palette.card,
              outlineColor: tintOn(palette, palette.primary),
            },
          ]}
        />
        <Step
          palette={palette}
          sign="+"
          label={t('mobile.vanStock.oneMore', { name })}
          disabled={isFixed || quantity >= available}
          onPress={() => onStep(1)}
        />
      </View>
      {line.myHoldId !== null && quantity > 0 && (
        <Touch
          role="checkbox"
          aria-checked={picked}
          aria-label={inEnglish(`${name}: ${picked ? 'picked up' : 'not picked up yet'}`, name)}
          disabled={deaf}
          onPress={() => onTick(!picked)}
          style={({ pressed }) => [styles.tick, { opacity: deaf || pressed ? 0.6 : 1 }]}
        >
          <Icon
            name={picked ? 'checkmark-circle' : 'ellipse-outline'}
            size={24}
            color={picked ? tintOn(palette, palette.success) : palette.mutedForeground}
          />
          <Text style={[type.label, { flexShrink: 1, color: palette.foreground }]}>
            {t(
              picked
                ? 'mobile.vanStock.gotItTap'
                : place === null
                  ? 'mobile.vanStock.tickInHand'
                  : 'mobile.vanStock.tickOutOfVan',
            )}
          </Text>
        </Touch>
      )}
    </View>
  );
}

interface StepProps {
  palette: Palette;
  sign: string;
  label: string;
  disabled: boolean;
  onPress: () => void;
}

function Step({ palette, sign, label, disabled, onPress }: StepProps) {
  return (
    <Touch
      aria-label={label}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.part, styles.step, pressed && { backgroundColor: palette.muted }]}
    >
      <Text aria-hidden style={[type.title, { color: palette.foreground, opacity: disabled ? 0.3 : 1 }]}>
        {sign}
      </Text>
    </Touch>
  );
}

const styles = StyleSheet.create({
  row: { gap: spacing.md, paddingHorizontal: spacing.lg, paddingVertical: spacing.md },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth },
  facts: { flexDirection: 'row', gap: spacing.md },
  name: { flex: 1, gap: 2 },
  stock: { alignItems: 'flex-end', maxWidth: '45%', gap: 2 },
  end: { textAlign: 'right' },
  stepper: { flexDirection: 'row', overflow: 'hidden', borderWidth: 1, borderRadius: radius.sm },
  part: { flex: 1, minWidth: 0, minHeight: touch.min },
  step: { alignItems: 'center', justifyContent: 'center' },
  quantity: {
    paddingVertical: 0,
    borderLeftWidth: 1,
    borderRightWidth: 1,
    textAlign: 'center',
    fontVariant: ['tabular-nums'],
  },
  tick: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: touch.min },
});
