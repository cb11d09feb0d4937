import { useState } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { addMonths, startOfMonth, weekdayOfDate } from '@/rules';
import { IconButton } from '../icon-button';
import { accentEdge, type Palette, radius, spacing, touch, type } from '../theme/theme';
import { Touch } from '../touch';
import { dayKey, dayStart, formatDate, formatDayRange } from './dates';
import { calendarStyles, daysOfMonth } from './month-grid';

export interface DateRange {
  start: string;
  /** Null while only the first day is picked. */
  end: string | null;
}

interface DateRangePickerProps {
  palette: Palette;
  start: string | null;
  end: string | null;
  onChange: (range: DateRange) => void;
  /** One tap picks one day. */
  single?: boolean;
}

const LETTERS = [
  'mobile.datePicker.letter.0',
  'mobile.datePicker.letter.1',
  'mobile.datePicker.letter.2',
  'mobile.datePicker.letter.3',
  'mobile.datePicker.letter.4',
  'mobile.datePicker.letter.5',
  'mobile.datePicker.letter.6',
] as const;

/** As many as a month can touch. In every month the calendar is as tall, or its arrows would move under the thumb. */
const WEEKS = 6;

/** Picks a day, or a first and a last day; the week starts on Sunday. */
export function DateRangePicker({ palette, start, end, onChange, single = false }: DateRangePickerProps) {
  const t = useT();
  const [today] = useState(() => dayKey(new Date()));
  const [month, setMonth] = useState(() => startOfMonth(dayStart(start) && start ? start : today));

  const pick = (day: string) => {
    if (single) onChange({ start: day, end: day });
    else if (start && !end && day >= start) onChange({ start, end: day });
    else onChange({ start: day, end: null });
  };
  const title = dayStart(month)?.toLocaleDateString(undefined, { month: 'long', year: 'numeric' });

  return (
    <View style={{ gap: spacing.md }}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing.sm }}>
        <IconButton
          palette={palette}
          icon="chevron-back"
          label={t('schedule.month.previous')}
          onPress={() => setMonth(addMonths(month, -1))}
        />
        <Text
          accessibilityLiveRegion="polite"
          numberOfLines={1}
          adjustsFontSizeToFit
          maxFontSizeMultiplier={1.5}
          style={[type.heading, { flex: 1, textAlign: 'center', color: palette.foreground }]}
        >
          {title}
        </Text>
        <IconButton
          palette={palette}
          icon="chevron-forward"
          label={t('schedule.month.next')}
          onPress={() => setMonth(addMonths(month, 1))}
        />
      </View>
      <View>
        <View style={[calendarStyles.grid, { paddingBottom: spacing.xs }]}>
          {LETTERS.map((letter) => (
            <Text
              key={letter}
              aria-hidden
              style={[
                type.caption,
                calendarStyles.cell,
                { textAlign: 'center', color: palette.mutedForeground },
              ]}
            >
              {t(letter)}
            </Text>
          ))}
        </View>
        <View style={[calendarStyles.grid, { minHeight: WEEKS * touch.min }]}>
          {Array.from({ length: weekdayOfDate(month) }, (_, i) => -i).map((blank) => (
            <View key={blank} style={calendarStyles.cell} />
          ))}
          {daysOfMonth(month).map((day) => (
            <PickerDay
              key={day}
              palette={palette}
              day={day}
              today={day === today}
              chosen={day === start || day === end}
              inside={Boolean(start && end && start < day && day < end)}
              onPress={() => pick(day)}
            />
          ))}
        </View>
      </View>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {!start && t('mobile.datePicker.tapFirst')}
        {start && !end && t('mobile.datePicker.tapLast')}
        {start && end && formatDayRange(start, end)}
      </Text>
    </View>
  );
}

interface PickerDayProps {
  palette: Palette;
  day: string;
  today: boolean;
  chosen: boolean;
  inside: boolean;
  onPress: () => void;
}

function PickerDay({ palette, day, today, chosen, inside, onPress }: PickerDayProps) {
  return (
    <Touch
      aria-label={formatDate(day)}
      selected={chosen}
      onPress={onPress}
      style={({ pressed }) => [
        calendarStyles.cell,
        { height: touch.min, justifyContent: 'center', borderRadius: radius.sm, opacity: pressed ? 0.7 : 1 },
        inside && { backgroundColor: palette.muted, borderRadius: 0 },
        chosen && { backgroundColor: palette.primary, borderWidth: 1, borderColor: accentEdge(palette) },
      ]}
    >
      <Text
        maxFontSizeMultiplier={1.5}
        style={[
          type.body,
          {
            textAlign: 'center',
            fontVariant: ['tabular-nums'],
            fontWeight: today ? '700' : '400',
            color: chosen ? palette.primaryForeground : palette.foreground,
          },
        ]}
      >
        {Number(day.slice(8))}
      </Text>
    </Touch>
  );
}
