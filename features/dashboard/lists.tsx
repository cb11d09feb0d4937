import type { Href } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { isAppRoute } from '@/data/app-route';
import { useT } from '@/data/translation';
import { ClockedInTag } from '@/features/planning/clocked-in';
import { say } from '@/i18n';
import type { DashboardPart, DashboardRow, TimelineEntry } from '@/rules/schemas/dashboard-payload';
import { ListRow, type Palette, radius, spacing, Tag, Touch, timeLabel, touch, type } from '@/ui';

/** Opens a page of the app. */
export type Open = (route: Href) => void;

/** Nothing for a row that leads nowhere. */
export const opening = (open: Open, route: string | null | undefined) =>
  isAppRoute(route) ? () => open(route) : undefined;

export function Nothing({ palette, children }: { palette: Palette; children: string }) {
  return <Text style={[type.body, styles.inset, { color: palette.mutedForeground }]}>{children}</Text>;
}

interface RowsProps {
  palette: Palette;
  rows: DashboardRow[];
  emptyText: string;
  onOpen: Open;
}

const JOB_PAGE = /^\/job\/([^/?]+)$/;

export function Rows({ palette, rows, emptyText, onOpen }: RowsProps) {
  if (rows.length === 0) return <Nothing palette={palette}>{emptyText}</Nothing>;
  return rows.map(({ id, title, subtitle, route, badge, badgeColor, meta, color }, place) => {
    const jobId = JOB_PAGE.exec(route ?? '')?.[1];
    return (
      <ListRow
        key={id}
        palette={palette}
        title={title}
        color={color}
        subtitle={subtitle}
        trailing={
          (jobId || badge) && (
            <>
              {jobId && <ClockedInTag palette={palette} jobId={jobId} />}
              {badge && <Tag palette={palette} label={badge} color={badgeColor} />}
            </>
          )
        }
        meta={meta}
        last={place === rows.length - 1}
        onPress={opening(onOpen, route)}
      />
    );
  });
}

interface TimelineProps {
  palette: Palette;
  entries: TimelineEntry[];
  onOpen: Open;
}

export function Timeline({ palette, entries, onOpen }: TimelineProps) {
  const t = useT();
  if (entries.length === 0) return <Nothing palette={palette}>{t('mobile.dashboard.nothingTimed')}</Nothing>;
  const inOrder = [...entries].sort((a, b) => a.startMinutes - b.startMinutes);
  return inOrder.map(({ id, startMinutes, title, subtitle, route }, place) => (
    <TimedRow
      key={id}
      palette={palette}
      time={timeLabel(startMinutes)}
      title={title}
      subtitle={subtitle}
      last={place === entries.length - 1}
      onPress={opening(onOpen, route)}
    />
  ));
}

interface TimedRowProps {
  palette: Palette;
  time: string;
  title: string;
  subtitle?: string | null;
  last: boolean;
  onPress?: () => void;
}

export function TimedRow({ palette, time, title, subtitle, last, onPress }: TimedRowProps) {
  return (
    <Touch
      disabled={!onPress}
      onPress={onPress}
      style={[styles.timed, !last && [styles.divided, { borderBottomColor: palette.border }]]}
    >
      <Text style={[type.label, styles.time, { color: palette.mutedForeground }]}>{time}</Text>
      <View style={{ flex: 1, minWidth: 0 }}>
        <Text numberOfLines={1} style={[type.body, { color: palette.foreground }]}>
          {title}
        </Text>
        {subtitle ? (
          <Text numberOfLines={1} style={[type.caption, { color: palette.mutedForeground }]}>
            {subtitle}
          </Text>
        ) : null}
      </View>
    </Touch>
  );
}

const PART_COLORS = ['#2563eb', '#16a34a', '#f59e0b', '#a855f7', '#ef4444'];

/** How a whole is made up: a bar of its parts, and what each of them is. */
export function Breakdown({ palette, parts }: { palette: Palette; parts: DashboardPart[] }) {
  const t = useT();
  const colors = [palette.primary, ...PART_COLORS];
  const shown = parts
    .filter(({ count }) => count > 0)
    .map((part, place) => ({
      count: part.count,
      label: say(t, part.label),
      color: part.color ?? colors[place % colors.length],
    }));
  if (shown.length === 0) return <Nothing palette={palette}>{t('mobile.dashboard.nothingYet')}</Nothing>;
  return (
    <View style={[styles.inset, { gap: spacing.md }]}>
      <View style={styles.bar}>
        {shown.map(({ label, count, color }) => (
          <View key={label} style={{ flex: count, backgroundColor: color }} />
        ))}
      </View>
      <View style={{ gap: spacing.xs }}>
        {shown.map(({ label, count, color }) => (
          <View key={label} style={styles.part}>
            <View style={[styles.dot, { backgroundColor: color }]} />
            <Text style={[type.body, { flex: 1, color: palette.foreground }]}>{label}</Text>
            <Text style={[type.label, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>
              {count}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  inset: { paddingHorizontal: spacing.lg },
  timed: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: touch.min,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
  },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth },
  time: { minWidth: 44, fontVariant: ['tabular-nums'] },
  bar: { flexDirection: 'row', height: 10, overflow: 'hidden', gap: 2, borderRadius: radius.pill },
  part: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  dot: { width: 10, height: 10, borderRadius: 3 },
});
