import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { currentLanguage } from '@/i18n';
import { daysInMonth, startOfMonth, weekdayOfDate } from '@/rules';
import { blend, inkOn } from '../theme/color';
import { accentEdge, centredGlyph, type Palette, radius, touch, type } from '../theme/theme';
import { Touch } from '../touch';

/** Every day of the month that the given day lies in. */
export function daysOfMonth(day: string): string[] {
  const month = startOfMonth(day).slice(0, 8);
  return Array.from({ length: daysInMonth(day) }, (_, i) => month + String(i + 1).padStart(2, '0'));
}

export const calendarStyles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: { width: `${100 / 7}%` },
});

const MARK = 30;
const FONT_LIMIT = 1.4;

interface MonthGridProps {
  /** Any day of the month to show. */
  monthStart: string;
  /** How many jobs a day holds. */
  counts: Readonly<Record<string, number>>;
  palette: Palette;
  selected?: string | null;
  onSelectDay?: (day: string) => void;
}

/** A month at a glance, its busy days in a stronger colour; the week starts on Monday. */
export function MonthGrid({ monthStart, counts, palette, selected = null, onSelectDay }: MonthGridProps) {
  const highest = Math.max(1, ...Object.values(counts));
  const blanks = (weekdayOfDate(startOfMonth(monthStart)) + 6) % 7;
  return (
    <View style={calendarStyles.grid}>
      {weekdayInitials().map(({ day, initial }) => (
        <Text
          key={day}
          aria-hidden
          maxFontSizeMultiplier={FONT_LIMIT}
          style={[type.caption, calendarStyles.cell, { textAlign: 'center', color: palette.mutedForeground }]}
        >
          {initial}
        </Text>
      ))}
      {Array.from({ length: blanks }, (_, i) => -i).map((blank) => (
        <View key={blank} style={calendarStyles.cell} />
      ))}
      {daysOfMonth(monthStart).map((day) => (
        <Day
          key={day}
          palette={palette}
          number={Number(day.slice(8))}
          count={counts[day] ?? 0}
          highest={highest}
          selected={day === selected}
          onPress={onSelectDay && (() => onSelectDay(day))}
        />
      ))}
    </View>
  );
}

/** 5 to 11 January 1970 run from a Monday to a Sunday. */
const weekdayInitials = () =>
  [5, 6, 7, 8, 9, 10, 11].map((day) => ({
    day,
    initial: new Date(1970, 0, day).toLocaleDateString(currentLanguage(), { weekday: 'narrow' }),
  }));

interface DayProps {
  palette: Palette;
  number: number;
  count: number;
  highest: number;
  selected: boolean;
  onPress?: () => void;
}

function Day({ palette, number, count, highest, selected, onPress }: DayProps) {
  const t = useT();
  const shade = accentEdge(palette);
  const strength = count > 0 ? 0.25 + (0.75 * count) / highest : 0;
  // The shade alone is see-through: a number that faded with it could not be read on a quiet day.
  const ink = count
    ? inkOn(blend(palette.card, shade, strength), palette.primaryForeground)
    : palette.mutedForeground;
  const mark = (
    <View
      style={{
        width: MARK,
        height: MARK,
        justifyContent: 'center',
        overflow: 'hidden',
        borderRadius: radius.sm,
        borderColor: palette.foreground,
        borderWidth: selected ? 2 : 0,
      }}
    >
      {count > 0 && <View style={[StyleSheet.absoluteFill, { backgroundColor: shade, opacity: strength }]} />}
      <Text
        maxFontSizeMultiplier={FONT_LIMIT}
        style={[type.caption, centredGlyph(), { textAlign: 'center', color: ink }]}
      >
        {number}
      </Text>
    </View>
  );
  const cell = [
    calendarStyles.cell,
    { aspectRatio: 1, minHeight: touch.min, alignItems: 'center', justifyContent: 'center' } as const,
  ];
  if (!onPress) return <View style={cell}>{mark}</View>;
  return (
    <Touch
      aria-label={`${number}, ${t(count === 1 ? 'mobile.jobs.countOne' : 'mobile.jobs.countMany', { count })}`}
      selected={selected}
      onPress={onPress}
      style={({ pressed }) => [cell, { opacity: pressed ? 0.6 : 1 }]}
    >
      {mark}
    </Touch>
  );
}
