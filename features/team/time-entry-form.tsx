import { useState } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import {
  type Times,
  TimesFields,
  timesOfNow,
  timesProblem,
  timesToSend,
} from '@/features/planning/hand-entered-times';
import { zonedDateOf } from '@/rules';
import {
  Button,
  ErrorText,
  formatDay,
  type Palette,
  Select,
  SubmitFooter,
  spacing,
  type,
  useSubmit,
} from '@/ui';
import { type MemberJob, type MemberTimeEntry, useAddMemberTimeEntry } from './member-work';

const NO_JOB = '';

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
      setTimes(times ?? timesOfNow(zone));
      setOpen(true);
    };
    return <Button variant="quiet" palette={palette} label={label} onPress={open} />;
  }

  const problem = timesProblem(times, zone, entries);
  return (
    <View style={{ gap: spacing.lg }}>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.jobTime.manualHint')}</Text>
      <TimesFields
        palette={palette}
        times={times}
        runsOn={t('reports.timesheetsPage.open')}
        onChange={setTimes}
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
      <SubmitFooter
        palette={palette}
        submit={add}
        input={problem ? null : { ...timesToSend(times), jobId: jobId || null }}
        onCancel={() => setOpen(false)}
      />
    </View>
  );
}
