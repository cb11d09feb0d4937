import { useState } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { fromDateTimeLocalValue, zonedDateOf, zonedMinutesOfDay, zonedToday } from '@/rules';
import {
  Button,
  DayField,
  ErrorText,
  formatDay,
  type Palette,
  Select,
  SubmitFooter,
  spacing,
  TimeWheel,
  timeLabel,
  type,
  useSubmit,
} from '@/ui';
import { type MemberJob, type MemberTimeEntry, useAddMemberTimeEntry } from './member-work';

interface Times {
  /** A day key, on the business's clocks like the minutes after midnight. */
  day: string;
  start: number;
  /** Null while the time is to run on. */
  end: number | null;
}

/** What is wrong with the times; null when they can be added. */
export function timesProblem(
  { day, start, end }: Times,
  zone: string,
  entries: readonly Pick<MemberTimeEntry, 'clockIn' | 'clockOut'>[],
  now = Date.now(),
): 'mobile.member.finishAfterStart' | 'errors.timesheets.dateStartAndEnd' | null {
  if (end !== null) return end > start ? null : 'mobile.member.finishAfterStart';
  // What runs on has begun today, and the member has begun nothing else since.
  const begins = fromDateTimeLocalValue(`${day}T${timeLabel(start)}`, zone) ?? '';
  const isOver = entries.some(
    ({ clockIn, clockOut }) => !clockOut && Date.parse(clockIn) > Date.parse(begins),
  );
  const canRunOn = day === zonedToday(zone, now) && Date.parse(begins) <= now && !isOver;
  return canRunOn ? null : 'errors.timesheets.dateStartAndEnd';
}

const NO_JOB = '';

const lastHalfHourIn = (zone: string) => Math.floor(zonedMinutesOfDay(zone) / 30) * 30;

interface TimeEntryFormProps {
  palette: Palette;
  memberId: string;
  zone: string;
  jobs: readonly MemberJob[];
  entries: readonly MemberTimeEntry[];
}

/** Adds hours that were not clocked at the time. What was chosen stays when the form is closed. */
export function TimeEntryForm({ palette, memberId, zone, jobs, entries }: TimeEntryFormProps) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  const [times, setTimes] = useState<Times | null>(null);
  const [jobId, setJobId] = useState(NO_JOB);
  const label = t('jobs.timeTracking.manualEntry.add');
  const add = useSubmit(useAddMemberTimeEntry(memberId, zone), {
    label,
    leave: () => {
      setOpen(false);
      setTimes((now) => now && { ...now, end: null });
    },
    done: (_answer, { clockInLocal, clockOutLocal }) => {
      const [from, to] = [clockInLocal.slice(11), clockOutLocal?.slice(11)];
      return {
        title: t('mobile.member.entryAdded'),
        description: to ? `${from} – ${to}` : t('mobile.member.entryStillRunning', { start: from }),
        variant: 'success',
      };
    },
  });
  if (!times || !isOpen) {
    const open = () => {
      setTimes(times ?? { day: zonedToday(zone), start: lastHalfHourIn(zone), end: null });
      setOpen(true);
    };
    return <Button variant="quiet" palette={palette} label={label} onPress={open} />;
  }

  const { day, start, end } = times;
  const change = (part: Partial<Times>) => setTimes({ ...times, ...part });
  const problem = timesProblem(times, zone, entries);
  return (
    <View style={{ gap: spacing.lg }}>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.jobTime.manualHint')}</Text>
      <DayField palette={palette} value={day} onChange={(chosen) => change({ day: chosen })} />
      <TimeWheel
        palette={palette}
        label={t('jobs.timeTracking.manualEntry.start')}
        value={start}
        onChange={(minutes) => minutes !== null && change({ start: minutes })}
      />
      <TimeWheel
        palette={palette}
        label={t('jobs.timeTracking.manualEntry.end')}
        value={end}
        allowNone={t('reports.timesheetsPage.open')}
        onChange={(minutes) => change({ end: minutes })}
      />
      <Select
        searchable
        palette={palette}
        label={t('common.lookup.kinds.job')}
        value={jobId}
        options={[
          { value: NO_JOB, label: t('team.detail.noJob') },
          ...jobs.map(({ id, title, customerName, scheduledStart }) => ({
            value: id,
            label: title,
            detail: [
              customerName,
              scheduledStart ? formatDay(zonedDateOf(scheduledStart, zone)) : t('mobile.member.notScheduled'),
            ]
              .filter(Boolean)
              .join(' · '),
          })),
        ]}
        searchPlaceholder={t('mobile.member.searchJobs')}
        onChange={setJobId}
      />
      <ErrorText palette={palette} message={problem && t(problem)} />
      <View style={{ gap: spacing.sm }}>
        <SubmitFooter
          palette={palette}
          submit={add}
          input={
            problem
              ? null
              : {
                  clockInLocal: `${day}T${timeLabel(start)}`,
                  ...(end !== null && { clockOutLocal: `${day}T${timeLabel(end)}` }),
                  jobId: jobId || null,
                }
          }
        />
        <Button
          variant="quiet"
          palette={palette}
          label={t('accounting.expenses.cancel')}
          onPress={() => setOpen(false)}
        />
      </View>
    </View>
  );
}
