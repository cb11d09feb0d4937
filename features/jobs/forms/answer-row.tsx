import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import type { AnswerPatch } from '@/data/outbox';
import type { PlaceName } from '@/data/sending/places';
import { useT } from '@/data/translation';
import {
  accentEdge,
  controlEdge,
  describeError,
  ErrorText,
  hexToRgba,
  Icon,
  type Palette,
  spacing,
  Touch,
  textOnWash,
  tintOn,
  touch,
  type,
} from '@/ui';
import type { ChecklistItem } from './questions';
import { TextAnswer } from './text-answer';

/** Writes an answer; the id is that of an earlier attempt. */
type WriteAnswer = (patch: AnswerPatch, id?: string) => Promise<unknown>;

interface ChecklistRowProps {
  palette: Palette;
  item: ChecklistItem;
  /** As shown, when that is more than the question's own. */
  label?: string;
  /** Where the phone keeps what is being typed. */
  place: PlaceName;
  disabled: boolean;
  /** Why the last answer was refused. */
  problem: unknown;
  onChange: WriteAnswer;
}

/** A question that is answered in place. */
export function ChecklistRow(props: ChecklistRowProps) {
  const { palette, item, label = item.label, place, disabled, problem, onChange } = props;
  const t = useT();
  const error = problem ? describeError(problem) : null;
  // The row shows by itself what became of it.
  const answer = (patch: AnswerPatch) => void onChange(patch).catch(() => undefined);

  if (item.type === 'checkbox') {
    return (
      <Question palette={palette} error={error}>
        <Tick
          palette={palette}
          label={label}
          ticked={item.checked === true}
          disabled={disabled}
          onPress={() => answer({ checked: item.checked !== true })}
        />
      </Question>
    );
  }
  if (item.type === 'yesno') {
    return (
      <Question palette={palette} label={label} error={error}>
        <Choices>
          {(['yes', 'no'] as const).map((value) => (
            <Choice
              key={value}
              wide
              palette={palette}
              label={t(`common.${value}`)}
              selected={item.yesNoValue === value}
              disabled={disabled}
              onPress={() => answer({ yesNoValue: value })}
            />
          ))}
        </Choices>
      </Question>
    );
  }
  if (item.type === 'select') {
    const options = [...new Set(item.options)];
    return (
      <Question palette={palette} label={label} error={error}>
        <Choices>
          {options.map((option) => (
            <Choice
              key={option}
              palette={palette}
              label={option}
              selected={item.selectValue === option}
              disabled={disabled}
              onPress={() => answer({ selectValue: item.selectValue === option ? '' : option })}
            />
          ))}
        </Choices>
      </Question>
    );
  }
  return (
    <TextAnswer
      palette={palette}
      label={label}
      place={place}
      stored={item.inputValue ?? ''}
      placeholder={item.inputLabel}
      multiline={item.type === 'textarea'}
      disabled={disabled}
      error={error}
      write={(inputValue, id) => onChange({ inputValue }, id)}
    />
  );
}

interface QuestionProps {
  palette: Palette;
  label?: string;
  error?: string | null;
  children: ReactNode;
}

/** What is asked, the ways to answer, and what went wrong with the last one. */
export function Question({ palette, label, error, children }: QuestionProps) {
  return (
    <View style={{ gap: spacing.sm }}>
      {label ? <Text style={[type.label, { color: palette.foreground }]}>{label}</Text> : null}
      {children}
      <ErrorText palette={palette} message={error} />
    </View>
  );
}

interface TickProps {
  palette: Palette;
  label: string;
  ticked: boolean;
  disabled: boolean;
  onPress: () => void;
}

function Tick({ palette, label, ticked, disabled, onPress }: TickProps) {
  return (
    <Touch
      role="checkbox"
      aria-label={label}
      aria-checked={ticked}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({
        flexDirection: 'row',
        alignItems: 'center',
        gap: spacing.md,
        minHeight: touch.min,
        // A long list of ticks needs no more room between them than a thumb does.
        marginVertical: -spacing.xs,
        opacity: pressed ? 0.7 : 1,
      })}
    >
      <Icon
        name={ticked ? 'checkbox' : 'square-outline'}
        size={30}
        color={ticked ? tintOn(palette, palette.primary) : palette.mutedForeground}
      />
      <Text style={[type.body, { flex: 1, color: palette.foreground }]}>{label}</Text>
    </Touch>
  );
}

const Choices = ({ children }: { children: ReactNode }) => (
  <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: touch.gap }}>{children}</View>
);

interface ChoiceProps {
  palette: Palette;
  label: string;
  /** Shares out the width of its row with the others: a thumb can't miss it. */
  wide?: boolean;
  selected: boolean;
  disabled: boolean;
  onPress: () => void;
}

function Choice({ palette, label, wide = false, selected, disabled, onPress }: ChoiceProps) {
  const wash = hexToRgba(palette.primary, 0.15) ?? undefined;
  const ink = tintOn(palette, textOnWash(palette.primary, palette));
  return (
    <Touch
      selected={selected}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({
        flexGrow: wide ? 1 : 0,
        flexBasis: wide ? 0 : 'auto',
        minWidth: 72,
        maxWidth: '100%',
        minHeight: touch.min,
        alignItems: 'center',
        justifyContent: 'center',
        paddingHorizontal: spacing.lg,
        paddingVertical: spacing.sm,
        borderWidth: 1,
        borderRadius: 8,
        borderColor: selected ? accentEdge(palette) : controlEdge(palette),
        backgroundColor: selected ? wash : undefined,
        opacity: pressed ? 0.7 : 1,
      })}
    >
      <Text style={[type.label, { color: selected ? ink : palette.mutedForeground }]}>{label}</Text>
    </Touch>
  );
}
