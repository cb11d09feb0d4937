import { useState } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { addDays } from '@/rules';
import type { DashboardPayload } from '@/rules/schemas/dashboard-payload';
import { formatDate, MonthGrid, type Palette, spacing, type } from '@/ui';
import { Nothing, type Open, opening, TimedRow } from './lists';

interface CalendarProps {
  palette: Palette;
  payload: Extract<DashboardPayload, { kind: 'calendar' }>;
  onOpen: Open;
}

/** A month, and what is on the day that the member has tapped. */
export function Calendar({ palette, payload, onOpen }: CalendarProps) {
  const { monthStart, today, counts, days } = payload;
  const t = useT();
  const [selected, setSelected] = useState(today);
  const count = counts[selected] ?? 0;
  const entries = count > 0 ? (days[selected] ?? []) : [];
  const left = count - entries.length;
  const name = () => {
    if (selected === today) return t('jobs.stats.today');
    if (selected === addDays(today, 1)) return t('mobile.schedule.tomorrow');
    if (selected === addDays(today, -1)) return t('mobile.dashboard.yesterday');
    return formatDate(selected, { weekday: 'long', month: 'long', year: 'never' });
  };
  return (
    <>
      <View style={{ paddingHorizontal: spacing.lg }}>
        <MonthGrid
          palette={palette}
          monthStart={monthStart}
          counts={counts}
          selected={selected}
          onSelectDay={setSelected}
        />
        <Text style={[type.heading, { paddingVertical: spacing.sm, color: palette.foreground }]}>
          {name()}
        </Text>
      </View>
      {count === 0 && <Nothing palette={palette}>{t('mobile.dashboard.nothingBooked')}</Nothing>}
      {entries.map(({ id, time, title, route }, place) => (
        <TimedRow
          key={id}
          palette={palette}
          time={time}
          title={title}
          last={place === entries.length - 1}
          onPress={opening(onOpen, route)}
        />
      ))}
      {left > 0 && <Nothing palette={palette}>{t('dashboard.andMore', { count: left })}</Nothing>}
    </>
  );
}
