/*
 * Lets a member move a job to another stage, either by the button for the next one or by a sheet
 * that lists them all. Both ways end in choose, which asks first if the customer will be told, and
 * then hands the change to useChangeStage. Two positions are kept apart: currentKey is what the
 * page shows, while reachedKey counts the member's own changes that the page may not show yet. The
 * big button and the tick in the sheet follow the first, the next step follows the second.
 */
import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { ask } from '@/platform/dialogs';
import {
  describeError,
  ErrorText,
  Heading,
  hexToRgba,
  Icon,
  type Palette,
  radius,
  readableTextOn,
  Sheet,
  spacing,
  Touch,
  tintOn,
  touch,
  type,
} from '@/ui';
import { CUSTOMER_NOTICE_STAGES, type StageOption, stagesFor, useChangeStage } from './stage-change';
import { useWorkflowStages } from './workflow-stages';

interface StagePickerProps {
  jobId: string;
  tradeConfigId: string | null;
  currentKey: string;
  canWrite: boolean;
  palette: Palette;
}

/** Moves the job on: to its next stage with one press, to any other by a sheet. */
export function StagePicker({ jobId, tradeConfigId, currentKey, canWrite, palette }: StagePickerProps) {
  const t = useT();
  const { data: workflows, isLoading } = useWorkflowStages();
  const change = useChangeStage(jobId);
  const [isOpen, setOpen] = useState(false);

  const stages = stagesFor(workflows, tradeConfigId);
  // Must stay below the hooks, which React needs to run in the same order on each render.
  if (!canWrite) return null;
  // While the workflows load, the space is held open. Once they are there and the trade has no
  // stages, this returns false and nothing is rendered.
  if (stages.length === 0) return isLoading && <Room palette={palette} />;

  // Undefined when the workflow doesn't have the job's stage. The button then shows the bare key
  // in the primary colour.
  const current = stages.find((stage) => stage.key === currentKey);
  // Without a signal the page stays on the stage that the office knows, while the work moves on.
  const reachedKey = change.stageBefore(currentKey);
  // Finds the stage whose predecessor is the reached one: with stages a, b, c and b reached, that
  // is c. The first stage has no predecessor and can't match, and after the last stage or an
  // unknown key nothing is found, so the button for the next one is absent.
  const following = stages.find((_stage, place) => stages[place - 1]?.key === reachedKey);
  // A job is called off on purpose, not by the button that moves the work on.
  const next = following?.key === 'cancelled' ? undefined : following;
  // A waiting key that this workflow doesn't list shows no line, as there is no label for it.
  const waiting = stages.find((stage) => stage.key === change.waitingKey);
  const label = current?.label ?? currentKey;
  const fill = current?.color ?? palette.primary;
  const ink = readableTextOn(fill) ?? palette.foreground;

  async function choose(stage: StageOption) {
    setOpen(false);
    // Compared with the reached stage and not the shown one. While the page still shows a and a
    // change to b is on its way, choosing b does nothing, but choosing a moves the job back.
    if (stage.key === reachedKey) return;
    const notice = CUSTOMER_NOTICE_STAGES.get(stage.key);
    // Stages without a notice skip the question and leave the answer undefined.
    const answer =
      notice &&
      (await ask(t('mobile.stagePicker.confirm', { stage: stage.label }), t(notice), [
        { value: 'cancel', label: t('common.cancel'), kind: 'cancel' },
        { value: 'confirm', label: t('common.confirm') },
      ]));
    // Anything but an explicit confirmation stops the change, so the customer isn't told by
    // accident.
    if (notice && answer !== 'confirm') return;
    // Passes the shown stage; useChangeStage itself prefers a later one when it needs the stage
    // before a completion.
    change.mutate({ stageKey: stage.key, stageLabel: stage.label, fromStageKey: currentKey });
  }

  return (
    <View style={{ gap: touch.gap }}>
      <Heading palette={palette}>{t('mobile.stagePicker.heading')}</Heading>
      <Touch
        aria-label={t('mobile.stagePicker.stageLabel', { stage: label })}
        busy={change.isPending}
        onPress={() => setOpen(true)}
        style={({ pressed }) => [
          styles.button,
          { borderColor: fill, backgroundColor: fill },
          { opacity: change.isPending ? 0.5 : pressed ? 0.8 : 1 },
        ]}
      >
        <Text style={[type.heading, styles.label, { color: ink }]}>{label}</Text>
        <Icon name="chevron-down" size={20} color={ink} />
      </Touch>
      {waiting && (
        <Text role="status" style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.queueLabel.movedTo', { stage: waiting.label })}
        </Text>
      )}
      {next && (
        <Touch
          aria-label={t('mobile.stagePicker.nextStage', { stage: next.label })}
          disabled={change.isPending}
          onPress={() => choose(next)}
          style={({ pressed }) => [
            styles.button,
            { borderColor: next.color },
            { opacity: change.isPending ? 0.5 : pressed ? 0.8 : 1 },
          ]}
        >
          <StageSquare color={next.color} />
          <Text style={[type.heading, styles.label, { color: palette.foreground }]}>
            {t('mobile.stagePicker.nextStage', { stage: next.label })}
          </Text>
          <Icon name="arrow-forward" size={20} color={palette.foreground} />
        </Touch>
      )}
      <ErrorText palette={palette} message={change.error && describeError(change.error)} />
      <StageSheet
        palette={palette}
        visible={isOpen}
        stages={stages}
        currentKey={currentKey}
        onChoose={choose}
        onClose={() => setOpen(false)}
      />
    </View>
  );
}

/** As high as the two buttons: once they are there, nothing below them slides away from under a thumb. */
const Room = ({ palette }: { palette: Palette }) => (
  <View aria-hidden style={{ gap: touch.gap, opacity: 0 }}>
    <Heading palette={palette}> </Heading>
    <View style={styles.button} />
    <View style={styles.button} />
  </View>
);

interface StageSheetProps {
  palette: Palette;
  visible: boolean;
  stages: StageOption[];
  currentKey: string;
  onChoose: (stage: StageOption) => void;
  onClose: () => void;
}

/**
 * The negative margin lets the rows run wider than the heading, and their own padding of the same
 * size moves the content back in, so the wash of a row reaches further out than its text. The list
 * is as high as its rows and shrinks, then scrolls, when there is less room.
 */
function StageSheet({ palette, visible, stages, currentKey, onChoose, onClose }: StageSheetProps) {
  const t = useT();
  const title = t('mobile.stagePicker.moveTo');
  return (
    <Sheet palette={palette} visible={visible} label={title} onClose={onClose}>
      <Heading palette={palette} style={{ paddingBottom: spacing.sm }}>
        {title}
      </Heading>
      <FlatList
        data={stages}
        keyExtractor={(stage) => stage.key}
        style={{ flexGrow: 0, flexShrink: 1, marginHorizontal: -spacing.lg }}
        renderItem={({ item: stage }) => (
          <StageRow
            palette={palette}
            stage={stage}
            selected={stage.key === currentKey}
            onPress={() => onChoose(stage)}
          />
        )}
      />
    </Sheet>
  );
}

interface StageRowProps {
  palette: Palette;
  stage: StageOption;
  selected: boolean;
  onPress: () => void;
}

/**
 * The envelope comes from the same map that makes choose ask, so it marks the stages that need a
 * confirmation. On the selected row the tick takes its place.
 */
function StageRow({ palette, stage, selected, onPress }: StageRowProps) {
  const { color } = stage;
  // Falls back to the muted colour when the stage's colour can't be converted. Being selected
  // outweighs being pressed, so the selected row keeps its stronger wash under a finger.
  const wash = (opacity: number) => ({ backgroundColor: hexToRgba(color, opacity) ?? palette.muted });
  return (
    <Touch
      selected={selected}
      onPress={onPress}
      style={({ pressed }) => [styles.row, selected ? wash(0.15) : pressed && wash(0.08)]}
    >
      <StageSquare color={color} />
      <Text style={[type.heading, styles.label, { color: palette.foreground }]}>{stage.label}</Text>
      {selected && <Icon name="checkmark" size={22} color={tintOn(palette, color)} />}
      {!selected && CUSTOMER_NOTICE_STAGES.has(stage.key) && (
        <Icon name="mail-outline" size={18} color={palette.mutedForeground} />
      )}
    </Touch>
  );
}

const StageSquare = ({ color }: { color: string }) => (
  <View style={[styles.square, { backgroundColor: color }]} />
);

/**
 * Room borrows the button style to hold the place of both buttons, so a change of height here
 * applies to the placeholder as well. The heights are minimums, which lets large text make a
 * button or row grow.
 */
const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 56,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderWidth: 2,
    borderRadius: radius.md,
  },
  label: { flex: 1, minWidth: 0 },
  square: { width: 12, height: 12, borderRadius: 3 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 56,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
  },
});
