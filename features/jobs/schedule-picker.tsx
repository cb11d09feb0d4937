/*
 * Asks for a booking's day, start, duration and repeats, one group of tiles below the other. The
 * picker holds no state of its own: values come in from the holder, a press goes out through a
 * callback, and a tile looks selected only once the holder hands the new value back. A null day
 * folds away everything under the day strip, and a null start folds away the durations and the
 * repeats. Values that are folded away aren't reset, so they show again as soon as the choice
 * above them is made.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import type { RecurrenceFrequency } from '@/rules';
import { type Palette, radius, spacing, Touch, textIsLarge, timeLabel, touch, type } from '@/ui';
import { ChoiceTile } from './choice-tile';
import { DayStrip } from './day-strip';

/** How a new booking repeats; empty for a single one. */
export type Recurrence = RecurrenceFrequency | '';

/**
 * The literal values survive because of "as const", so a press can report them as a Recurrence
 * without a cast, while "satisfies" still checks the keys against the translations.
 */
export const RECURRENCE_OPTIONS = [
  { value: '', label: 'mobile.schedulePicker.once' },
  { value: 'weekly', label: 'jobs.addDialog.weekly' },
  { value: 'biweekly', label: 'mobile.schedulePicker.fortnightly' },
  { value: 'monthly', label: 'jobs.addDialog.monthly' },
] as const satisfies readonly { value: Recurrence; label: MessageKey }[];

/**
 * Shown while the holder passes no count, and not reported to it: the first press on plus then
 * reports 5.
 */
export const DEFAULT_RECURRENCE_COUNT = 4;
/**
 * Plus stops working at this count. A larger one handed in from above is still shown as it is.
 */
export const MAX_RECURRENCE_COUNT = 52;

/** Every half hour from 07:00 to 19:00, in minutes after midnight. */
const STARTS = Array.from({ length: 25 }, (_, slot) => 420 + slot * 30);

/**
 * The entry without a label takes the translated text for a whole day and reports 480 minutes like
 * any other number. A duration outside this list, such as 90, leaves no tile selected.
 */
const DURATIONS = [
  { minutes: 30, label: '30m' },
  { minutes: 60, label: '1h' },
  { minutes: 120, label: '2h' },
  { minutes: 240, label: '4h' },
  { minutes: 480, label: null },
] as const;

interface SchedulePickerProps {
  palette: Palette;
  /** A day key; null while none is chosen. */
  day: string | null;
  onDayChange: (day: string | null) => void;
  /** The start in minutes after midnight; any value shows, the half hours are offered. */
  minutes: number | null;
  /**
   * Null comes from pressing the selected start again: with 540 chosen, the tile for 540 reports
   * null.
   */
  onMinutesChange: (minutes: number | null) => void;
  durationMinutes: number;
  /**
   * Pressing the selected duration reports the same number again; unlike the start, it can't be
   * taken back.
   */
  onDurationChange: (minutes: number) => void;
  recurrence?: Recurrence;
  onRecurrenceChange?: (recurrence: Recurrence) => void;
  /** The bookings in all, the first one included. */
  recurrenceCount?: number;
  /**
   * Receives the new total and not the difference: plus at 4 reports 5.
   */
  onRecurrenceCountChange?: (count: number) => void;
  /** An existing booking can't be made to repeat. */
  showRecurrence?: boolean;
}

/** When the work is to be done, from the day down to its repeats; each choice opens the next. */
export function SchedulePicker({
  palette,
  day,
  onDayChange,
  minutes,
  onMinutesChange,
  durationMinutes,
  onDurationChange,
  recurrence = '',
  onRecurrenceChange,
  recurrenceCount = DEFAULT_RECURRENCE_COUNT,
  onRecurrenceCountChange,
  showRecurrence = true,
}: SchedulePickerProps) {
  const t = useT();
  // The checks compare with null because 0 is midnight and a valid start. A start between the
  // offered ones, such as 430, selects no tile but still opens the durations.
  return (
    <View style={{ gap: spacing.lg }}>
      <DayStrip palette={palette} day={day} onChange={onDayChange} />
      {day === null && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.schedulePicker.unpickedHint')}
        </Text>
      )}
      {day !== null && (
        <Choices>
          {STARTS.map((start) => (
            <ChoiceTile
              key={start}
              palette={palette}
              label={timeLabel(start)}
              selected={start === minutes}
              style={{ flexBasis: textIsLarge() ? '30%' : '17%' }}
              onPress={() => onMinutesChange(start === minutes ? null : start)}
            />
          ))}
        </Choices>
      )}
      {day !== null && minutes !== null && (
        <Choices>
          {DURATIONS.map((duration) => (
            <ChoiceTile
              key={duration.minutes}
              palette={palette}
              label={duration.label ?? t('mobile.team.allDay')}
              selected={duration.minutes === durationMinutes}
              onPress={() => onDurationChange(duration.minutes)}
            />
          ))}
        </Choices>
      )}
      {day !== null && minutes !== null && showRecurrence && (
        <View style={{ gap: spacing.sm }}>
          <Text style={[type.label, { color: palette.foreground }]}>{t('jobs.addDialog.repeatsLabel')}</Text>
          <Choices>
            {RECURRENCE_OPTIONS.map((option) => (
              <ChoiceTile
                key={option.value}
                palette={palette}
                label={t(option.label)}
                selected={option.value === recurrence}
                style={{ flexBasis: textIsLarge() ? '100%' : '40%' }}
                onPress={() => onRecurrenceChange?.(option.value)}
              />
            ))}
          </Choices>
          {recurrence !== '' && (
            <BookingCount
              palette={palette}
              count={recurrenceCount}
              onChange={(count) => onRecurrenceCountChange?.(count)}
            />
          )}
        </View>
      )}
    </View>
  );
}

/**
 * Tiles wrap once their widths and gaps exceed the row. With a basis of 17% a sixth tile would
 * need 102%, so at most five starts stand side by side; with large text and 30% it is three.
 */
function Choices({ children }: { children: ReactNode }) {
  return <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>{children}</View>;
}

interface BookingCountProps {
  palette: Palette;
  count: number;
  onChange: (count: number) => void;
}

/**
 * The live region lets a screen reader speak the new total while the focus stays on the button.
 * Minus stops at 1, since the first booking is part of the count.
 */
function BookingCount({ palette, count, onChange }: BookingCountProps) {
  const t = useT();
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: touch.gap }}>
      <Text aria-live="polite" style={[type.body, { flex: 1, color: palette.foreground }]}>
        {`${count} ${count === 1 ? 'booking' : 'bookings'} in total`}
      </Text>
      <Stepper
        palette={palette}
        symbol="−"
        label={t('mobile.schedulePicker.fewer')}
        disabled={count <= 1}
        onPress={() => onChange(count - 1)}
      />
      <Stepper
        palette={palette}
        symbol="+"
        label={t('mobile.schedulePicker.more')}
        disabled={count >= MAX_RECURRENCE_COUNT}
        onPress={() => onChange(count + 1)}
      />
    </View>
  );
}

interface StepperProps {
  palette: Palette;
  symbol: string;
  label: string;
  disabled: boolean;
  onPress: () => void;
}

/**
 * The symbol is hidden from screen readers, which get the label instead. Being disabled outweighs
 * being pressed in the opacity.
 */
function Stepper({ palette, symbol, label, disabled, onPress }: StepperProps) {
  return (
    <Touch
      aria-label={label}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({
        width: touch.min,
        height: touch.min,
        alignItems: 'center',
        justifyContent: 'center',
        borderWidth: 1,
        borderRadius: radius.md,
        borderColor: palette.border,
        backgroundColor: palette.muted,
        opacity: disabled ? 0.3 : pressed ? 0.6 : 1,
      })}
    >
      <Text aria-hidden style={[type.heading, { color: palette.foreground }]}>
        {symbol}
      </Text>
    </Touch>
  );
}
