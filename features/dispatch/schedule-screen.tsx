import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useBusinessClock } from '@/data/business-settings';
import { readProblem } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import type { JobListItem } from '@/features/jobs/job-list';
import { useMySchedule } from '@/features/jobs/my-schedule';
import { resolveStage, useWorkflowStages } from '@/features/jobs/stages/workflow-stages';
import type { MessageKey } from '@/i18n';
import { addDays, daysInMonth } from '@/rules';
import {
  Card,
  EmptyState,
  formatDate,
  headingLevel,
  List,
  MonthGrid,
  type Palette,
  PermittedScreen,
  ReadFrame,
  ReadInstead,
  Segmented,
  spacing,
  type,
  usePalette,
  usePullToRefresh,
  useReadWhenShown,
  useToday,
} from '@/ui';
import { type DayOfWork, daysOfWork } from './days-of-work';
import { useRouteOrder } from './driving-order';
import { DrivingOrderCard } from './driving-order-card';
import { ScheduleRow } from './schedule-row';

/** The member's own work, day by day. */
export const ScheduleScreen = () => (
  <PermittedScreen permission="jobs:read">
    <Schedule />
  </PermittedScreen>
);

const VIEWS = [
  { value: 'today', label: 'jobs.stats.today' },
  { value: 'week', label: 'schedule.tabs.week' },
  { value: 'month', label: 'schedule.tabs.month' },
] as const satisfies readonly { value: string; label: MessageKey }[];
type Span = (typeof VIEWS)[number]['value'];

const daysIn = (view: Span, today: string) =>
  ({ today: 1, week: 7, month: daysInMonth(today) - Number(today.slice(8)) + 1 })[view];

type Line = DayOfWork | (JobListItem & { day: string });

function Schedule() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const today = useToday();
  const read = useMySchedule();
  useReadWhenShown(read);
  const pull = usePullToRefresh(read);
  const { data: stages } = useWorkflowStages();
  const { data: zone } = useBusinessClock();
  const businessToday = useToday(zone);
  const { data: order } = useRouteOrder(zone && businessToday);

  const [view, setView] = useState<Span>('today');
  const [selected, setSelected] = useState<string | null>(null);
  const days = daysOfWork(read.data ?? [], today, daysIn(view, today), order?.jobOrder);
  const shown = selected ? days.filter(({ day }) => day === selected) : days;
  const lines = shown.flatMap((day): Line[] => [day, ...day.jobs.map((job) => ({ ...job, day: day.day }))]);
  const isMonth = view === 'month';
  const canBeOrdered = !isMonth && days[0]?.day === today && days[0].jobs.length > 1;

  return (
    <ReadFrame palette={palette} problem={read.data ? readProblem(read) : null} refetch={read.refetch}>
      <View style={{ paddingHorizontal: spacing.lg, paddingVertical: spacing.md }}>
        <Segmented
          palette={palette}
          value={view}
          options={VIEWS.map(({ value, label }) => ({ value, label: t(label) }))}
          onChange={(chosen) => {
            setView(chosen);
            setSelected(null);
          }}
        />
      </View>
      <List
        key={view}
        palette={palette}
        data={lines}
        keyExtractor={(line) => ('jobs' in line ? line.day : line.id)}
        // The list's own head counts as the first.
        stickyHeaderIndices={isMonth ? [] : lines.flatMap((line, at) => ('jobs' in line ? at + 1 : []))}
        {...pull}
        ListHeaderComponent={
          <View style={{ paddingHorizontal: spacing.lg }}>
            {isMonth && (
              <MonthCard
                palette={palette}
                month={businessToday}
                days={days}
                selected={selected}
                onSelect={setSelected}
              />
            )}
            {zone && (
              <DrivingOrderCard
                palette={palette}
                date={businessToday}
                order={order}
                canBeOrdered={canBeOrdered}
              />
            )}
          </View>
        }
        renderItem={({ item }) =>
          'jobs' in item ? (
            <DayHeading palette={palette} today={today} day={item} />
          ) : (
            <ScheduleRow
              palette={palette}
              job={item}
              day={item.day}
              stage={resolveStage(stages, item.tradeConfigId, item.workflowStageKey)}
              onPress={() => router.navigate(`/job/${item.id}`)}
            />
          )
        }
        ListEmptyComponent={
          <ReadInstead palette={palette} read={read} couldNotLoad={t('mobile.schedule.loadError')}>
            <EmptyState
              palette={palette}
              title={t(
                view === 'today' ? 'mobile.schedule.nothingLeftToday' : 'mobile.schedule.nothingBooked',
              )}
              body={t(emptyText(view, selected, days.length > 0))}
            />
          </ReadInstead>
        }
      />
    </ReadFrame>
  );
}

function emptyText(view: Span, selected: string | null, hasOtherDays: boolean): MessageKey {
  if (view === 'today') return 'mobile.schedule.emptyToday';
  if (view === 'week') return 'mobile.schedule.emptyWeek';
  if (!selected) return 'mobile.schedule.emptyMonth';
  return hasOtherDays ? 'mobile.schedule.emptyDayTapAgain' : 'mobile.schedule.emptyDay';
}

interface MonthCardProps {
  palette: Palette;
  /** Any day of the month. */
  month: string;
  days: readonly DayOfWork[];
  selected: string | null;
  onSelect: (day: string | null) => void;
}

function MonthCard({ palette, month, days, selected, onSelect }: MonthCardProps) {
  const t = useT();
  return (
    <Card palette={palette}>
      <MonthGrid
        palette={palette}
        monthStart={month}
        counts={Object.fromEntries(days.map(({ day, jobs }) => [day, jobs.length]))}
        selected={selected}
        onSelectDay={(day) => onSelect(day === selected ? null : day)}
      />
      <Text style={[type.caption, { textAlign: 'center', color: palette.mutedForeground }]}>
        {t(selected ? 'mobile.schedule.tapAgainMonth' : 'mobile.schedule.tapForDay')}
      </Text>
    </Card>
  );
}

function DayHeading({
  palette,
  today,
  day: { day, jobs },
}: {
  palette: Palette;
  today: string;
  day: DayOfWork;
}) {
  const t = useT();
  const name = () => {
    if (day === today) return t('jobs.stats.today');
    if (day === addDays(today, 1)) return t('mobile.schedule.tomorrow');
    return formatDate(day, { weekday: 'long', month: 'long', year: 'never' });
  };
  return (
    <View style={[styles.day, { backgroundColor: palette.background }]}>
      <Text {...headingLevel(2)} style={[type.heading, { flex: 1, color: palette.foreground }]}>
        {name()}
      </Text>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {jobs.length === 1 ? t('mobile.jobs.countOne') : t('mobile.jobs.countMany', { count: jobs.length })}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  day: {
    flexDirection: 'row',
    alignItems: 'baseline',
    gap: spacing.md,
    paddingHorizontal: spacing.lg,
    paddingTop: spacing.lg,
    paddingBottom: spacing.xs,
  },
});
