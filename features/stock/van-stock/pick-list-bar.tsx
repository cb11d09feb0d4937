import { useMutation } from '@tanstack/react-query';
import { StyleSheet, Text, View } from 'react-native';
import { useIsOnline } from '@/data/connectivity';
import type { Draft } from '@/data/sending/use-draft';
import { inEnglish, useT } from '@/data/translation';
import {
  Button,
  confirmDestructive,
  confirmStep,
  describeError,
  ErrorText,
  Field,
  formatNumber,
  IconButton,
  type Palette,
  spacing,
  type,
  useBottomInset,
  useSubmit,
  useToast,
} from '@/ui';
import type { PickScope } from './pick-list';
import { type HeldLine, isOpen } from './pick-state';
import type { PickWriter } from './pick-writer';

interface PickListBarProps {
  palette: Palette;
  writer: PickWriter;
  scope: PickScope;
  /** Goes on record with what is moved. */
  note: Draft<string>;
  /** All that the member has put aside on this list, on whatever page it was seen. */
  held: readonly HeldLine[];
  /** What the list lacks, though it lies in the van. */
  refused: readonly HeldLine[];
  /** From where to where it goes, by name. */
  places: [string, string];
  isInView: (line: HeldLine) => boolean;
  isLoading: boolean;
  /** Something is on its way that may change the list. */
  waits: boolean;
  /** Why the last quantity was not put aside, or why the page in view is not the latest. */
  problem: unknown;
}

/** What lay in both places when it went out, and what lies there now: nothing else tells whether it was recorded. */
function figuresOf({ line, sent }: HeldLine, [from, to]: [string, string]): string {
  const before = sent?.before ?? line;
  const say = (place: string, was: number, is: number) =>
    `${place}: ${was === is ? '' : `${formatNumber(was)} → `}${formatNumber(is)}`;
  const left = say(from, before.onHandAtSource, line.onHandAtSource);
  return `${left}, ${say(to, before.atDestination, line.atDestination)}`;
}

/** The member's list as a whole: empty it, or record it as moved. */
export function PickListBar(props: PickListBarProps) {
  const { palette, writer, scope, note, held, refused, places, isInView, isLoading, waits, problem } = props;
  const t = useT();
  const bottom = useBottomInset();
  const { showToast } = useToast();
  const clearLabel = t('common.clear');
  const clear = useMutation({
    mutationFn: () => writer.clear(scope),
    onSuccess: note.drop,
    onError: (error) => showToast({ title: clearLabel, description: describeError(error), variant: 'error' }),
  });
  const applyLabel = t(isLoading ? 'mobile.vanStock.loadTheVan' : 'mobile.vanStock.putItBack');
  const applying = useMutation({ mutationFn: (text: string) => writer.apply(scope, text.trim() || null) });
  const apply = useSubmit(applying, {
    label: applyLabel,
    couldNot: applyLabel,
    done: ({ applied }, sent) => {
      note.change((now) => (now === sent ? '' : now));
      const left = applied?.problems.length ?? 0;
      return {
        title: t('mobile.vanStock.movedCount', { count: applied?.moved ?? 0 }),
        description: left > 0 ? t('mobile.vanStock.couldNotMove', { count: left }) : undefined,
        variant: left > 0 ? 'error' : 'success',
      };
    },
  });

  const picked = held.filter(({ line }) => line.picked).length;
  const unpicked = held.filter(({ line }) => !line.picked);
  const inTheWay = unpicked.filter(isInView).length;
  const doubts = held
    .filter(({ sent }) => sent?.isInDoubt)
    .map((each) => {
      const what = `${each.line.name} × ${formatNumber(each.line.myQuantity)}`;
      const mayBeThere = inEnglish(
        `${what} may have been moved already`,
        `${what}: ${t('mobile.queueStatus.needsReview')}`,
      );
      return `${mayBeThere} (${figuresOf(each, places)})`;
    });
  const isOnline = useIsOnline();
  const waitsFor = waits && !isOnline ? t('mobile.waiting.waitingForSignal') : null;
  const notices = [problem ? describeError(problem) : waitsFor, ...doubts];
  const refusals = refused.map(({ refusal }) => refusal).join('\n');
  const whatIsLeft = inEnglish(`${inTheWay} still to tick off before this can be recorded.`, '');
  const summary =
    held.length > 1
      ? t('mobile.vanStock.basketMany', { count: held.length, picked })
      : t(held.length === 1 ? 'mobile.vanStock.basketOne' : 'mobile.vanStock.basketEmpty', { picked });

  /** A number that was still being typed comes first: it changes the list that would be recorded. */
  const onceSettled = (act: () => void) => () => {
    writer.endTyping();
    if (!isOpen(writer.now())) act();
  };
  const record = () => {
    // Nobody sees what is not ticked on other pages, and it would go back to the shelf though it may be in the van.
    const forgotten = unpicked.map(({ line }) => inEnglish(`${line.name}: not picked up yet`, line.name));
    const asked = [...forgotten, refusals, ...doubts].filter(Boolean);
    if (asked.length === 0) return apply.send(note.value);
    confirmStep({
      title: summary,
      message: asked.join('\n'),
      cancelLabel: t('common.cancel'),
      confirmLabel: applyLabel,
      onConfirm: () => apply.send(note.value),
    });
  };
  return (
    <View
      style={[
        styles.bar,
        {
          paddingBottom: spacing.md + bottom,
          borderTopColor: palette.border,
          backgroundColor: palette.card,
        },
      ]}
    >
      <ErrorText palette={palette} message={notices.filter(Boolean).join('\n')} />
      {refusals !== '' && (
        <View style={styles.refusals}>
          <View style={styles.button}>
            <ErrorText palette={palette} message={refusals} />
          </View>
          <IconButton
            palette={palette}
            icon="close"
            label={t('common.close')}
            onPress={() => writer.seen(scope)}
          />
        </View>
      )}
      <Text role="status" style={[type.label, { color: palette.foreground }]}>
        {summary}
      </Text>
      {inTheWay > 0 && whatIsLeft !== '' && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{whatIsLeft}</Text>
      )}
      {held.length > 0 && (
        <>
          {picked > 0 && inTheWay === 0 && (
            <Field
              palette={palette}
              label={t('mobile.vanStock.note')}
              value={note.value}
              onChangeText={note.change}
              autoCapitalize="sentences"
            />
          )}
          <View style={styles.buttons}>
            <Button
              palette={palette}
              variant="quiet"
              style={styles.button}
              label={clearLabel}
              busy={clear.isPending}
              disabled={waits || apply.busy}
              onPress={onceSettled(() =>
                confirmDestructive({
                  title: t('mobile.vanStock.emptyBasket'),
                  message: t('mobile.vanStock.emptyBasketBody'),
                  confirmLabel: t('mobile.vanStock.emptyIt'),
                  onConfirm: () => clear.mutate(),
                }),
              )}
            />
            <Button
              palette={palette}
              style={styles.button}
              label={apply.label}
              busy={apply.busy}
              disabled={waits || clear.isPending || picked === 0 || inTheWay > 0}
              onPress={onceSettled(record)}
            />
          </View>
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    gap: spacing.sm,
    paddingHorizontal: spacing.lg,
    paddingTop: spacing.md,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  refusals: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
});
