import { useRef, useState } from 'react';
import { type LayoutChangeEvent, ScrollView, type ScrollViewInstance } from 'react-native';
import { useT } from '@/data/translation';
import { currentLanguage } from '@/i18n';
import { addDays } from '@/rules';
import { ChoiceTile, dayStart, formatDate, type Palette, spacing, useToday } from '@/ui';

interface DayStripProps {
  palette: Palette;
  /** A day key; null while none is chosen. */
  day: string | null;
  /** Gets null when the chosen day is tapped again. */
  onChange: (day: string | null) => void;
}

/** The next two weeks side by side, and the chosen day when it lies outside them. */
export function DayStrip({ palette, day, onChange }: DayStripProps) {
  const t = useT();
  const strip = useRef<ScrollViewInstance>(null);
  const [dayAtFirst] = useState(day);
  const today = useToday();
  const weekday = new Intl.DateTimeFormat(currentLanguage(), { weekday: 'short' });

  const nameOf = (offered: string) => {
    if (offered === today) return t('jobs.stats.today');
    if (offered === addDays(today, 1)) return t('mobile.schedule.tomorrow');
    return weekday.format(dayStart(offered) ?? undefined);
  };
  const scrollTo = ({ nativeEvent }: LayoutChangeEvent) =>
    strip.current?.scrollTo({ x: nativeEvent.layout.x - spacing.lg, animated: false });

  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={{ marginHorizontal: -spacing.lg }}
      contentContainerStyle={{ gap: spacing.sm, paddingHorizontal: spacing.lg }}
    >
      {daysToOffer(today, day).map((offered) => (
        <ChoiceTile
          key={offered}
          palette={palette}
          label={nameOf(offered)}
          detail={formatDate(offered, { year: 'never' })}
          selected={offered === day}
          style={{ minWidth: 68, paddingHorizontal: spacing.md }}
          onPress={() => onChange(offered === day ? null : offered)}
          onLayout={offered === dayAtFirst ? scrollTo : undefined}
        />
      ))}
    </ScrollView>
  );
}

const DAYS = 14;

function daysToOffer(today: string, chosen: string | null): string[] {
  const days = Array.from({ length: DAYS }, (_, ahead) => addDays(today, ahead));
  if (chosen && dayStart(chosen) && !days.includes(chosen)) days.push(chosen);
  return days.sort();
}
