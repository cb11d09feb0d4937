import { StyleSheet, Text, View } from 'react-native';
import type { Read } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import { formatMinutes } from '@/features/planning/elapsed';
import type { Translator } from '@/i18n';
import {
  Badge,
  Card,
  dayKey,
  formatDate,
  formatTime,
  type Palette,
  PartOfList,
  ReadSection,
  spacing,
  touch,
  type,
  useToday,
} from '@/ui';
import { entryMinutes, type JobTimeEntry } from './job-time';

interface LoggedProps {
  palette: Palette;
  entries: Read<JobTimeEntry[]>;
}

/** Who was at it, from when to when, and how long all of them have worked. */
export function Logged({ palette, entries }: LoggedProps) {
  const t = useT();
  return (
    <Card palette={palette} title={t('jobs.timeTracking.title')}>
      <ReadSection palette={palette} read={entries}>
        {(list) =>
          list.length > 0 ? (
            <View>
              <View style={styles.row}>
                <Text style={[type.heading, styles.facts, { color: palette.foreground }]}>
                  {t('mobile.jobTime.worked')}
                </Text>
                <Text style={[type.heading, styles.figure, { color: palette.foreground }]}>
                  {formatMinutes(minutesWorked(list))}
                </Text>
              </View>
              <PartOfList palette={palette} items={list}>
                {(entry) => <EntryRow key={entry.id} palette={palette} entry={entry} />}
              </PartOfList>
            </View>
          ) : (
            <Text style={[type.body, { color: palette.mutedForeground }]}>
              {t('jobs.timeTracking.emptyState')}
            </Text>
          )
        }
      </ReadSection>
    </Card>
  );
}

const minutesWorked = (entries: readonly JobTimeEntry[]) =>
  entries
    .filter(({ entryType }) => entryType === 'work')
    .reduce((sum, entry) => sum + (entryMinutes(entry) ?? 0), 0);

const TYPES = {
  break: 'jobs.timeTracking.manualEntry.typeBreak',
  travel: 'jobs.timeTracking.manualEntry.typeTravel',
} as const;

function EntryRow({ palette, entry }: { palette: Palette; entry: JobTimeEntry }) {
  const t = useT();
  const { memberName, entryType, billed } = entry;
  const today = useToday();
  const minutes = entryMinutes(entry);
  return (
    <View style={[styles.row, styles.divided, { borderTopColor: palette.border }]}>
      <View style={styles.facts}>
        <Text numberOfLines={1} style={[type.body, { color: palette.foreground }]}>
          {memberName}
        </Text>
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{spanText(entry, today, t)}</Text>
      </View>
      {(entryType === 'break' || entryType === 'travel') && (
        <Badge palette={palette} label={t(TYPES[entryType])} />
      )}
      {entryType === 'work' && billed && (
        <Badge palette={palette} tone="success" label={t('supplierInvoices.import.match.billed')} />
      )}
      <Text style={[type.label, styles.figure, { color: palette.foreground }]}>
        {minutes === null ? t('jobs.timeTracking.inProgress') : formatMinutes(minutes)}
      </Text>
    </View>
  );
}

/** "Today, 09:00–11:30", on the device's clocks. */
function spanText({ clockIn, clockOut }: JobTimeEntry, today: string, t: Translator): string {
  const from = formatTime(clockIn);
  if (!from) return '';
  const isToday = dayKey(new Date(clockIn)) === today;
  const day = isToday ? t('jobs.stats.today') : formatDate(clockIn, { weekday: 'short', year: 'never' });
  return clockOut
    ? t('mobile.jobTime.span', { day, from, to: formatTime(clockOut) })
    : t('mobile.jobTime.spanRunning', { day, from });
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: touch.min },
  divided: { paddingVertical: spacing.sm, borderTopWidth: StyleSheet.hairlineWidth },
  facts: { flex: 1, minWidth: 0, gap: 2 },
  figure: { fontVariant: ['tabular-nums'] },
});
