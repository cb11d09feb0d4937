import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { say } from '@/i18n';
import type { DashboardPart } from '@/rules/schemas/dashboard-payload';
import { type Palette, radius, spacing, type } from '@/ui';
import { Nothing } from './lists';

const PART_COLORS = ['#2563eb', '#16a34a', '#f59e0b', '#a855f7', '#ef4444'];

/** How a whole is made up: a bar of its parts, and what each of them is. */
export function Breakdown({ palette, parts }: { palette: Palette; parts: DashboardPart[] }) {
  const t = useT();
  const colors = [palette.primary, ...PART_COLORS];
  const shown = parts
    .filter(({ count }) => count > 0)
    .map((part, place) => ({
      // Two parts may be called the same.
      key: place,
      count: part.count,
      label: say(t, part.label),
      color: part.color ?? colors[place % colors.length],
    }));
  if (shown.length === 0) return <Nothing palette={palette}>{t('mobile.dashboard.nothingYet')}</Nothing>;
  return (
    <View style={styles.whole}>
      <View style={styles.bar}>
        {shown.map(({ key, count, color }) => (
          <View key={key} style={{ flex: count, backgroundColor: color }} />
        ))}
      </View>
      <View style={{ gap: spacing.xs }}>
        {shown.map(({ key, label, count, color }) => (
          <View key={key} style={styles.part}>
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
  whole: { gap: spacing.md, paddingHorizontal: spacing.lg },
  bar: { flexDirection: 'row', height: 10, overflow: 'hidden', gap: 2, borderRadius: radius.pill },
  part: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  dot: { width: 10, height: 10, borderRadius: 3 },
});
