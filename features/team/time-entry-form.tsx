import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { TimesFields, timesProblem, timesToSend, useTimesForm } from '@/features/planning/hand-entered-times';
import { zonedDateOf } from '@/rules';
import { Button, ErrorText, formatDay, type Palette, Select, SubmitFooter, spacing, type } from '@/ui';
import { type MemberJob, type MemberTimeEntry, useAddMemberTimeEntry } from './member-work';

const NO_JOB = '';

interface TimeEntryFormProps {
  palette: Palette;
  memberId: string;
  zone: string;
  jobs: readonly MemberJob[];
  entries: readonly MemberTimeEntry[];
}

/** Adds hours that were not clocked at the time. */
export function TimeEntryForm({ palette, memberId, zone, jobs, entries }: TimeEntryFormProps) {
  const t = useT();
  const form = useTimesForm(useAddMemberTimeEntry(memberId, zone), zone, { jobId: NO_JOB });
  const { change, submit } = form;
  const { times, jobId } = form.entry;
  if (!form.isOpen) {
    return <Button variant="quiet" palette={palette} label={submit.label} onPress={form.open} />;
  }

  const problem = timesProblem(times, zone, entries);
  return (
    <View style={{ gap: spacing.lg }}>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.jobTime.manualHint')}</Text>
      <TimesFields
        palette={palette}
        times={times}
        runsOn={t('reports.timesheetsPage.open')}
        onChange={(chosen) => change({ times: chosen })}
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
        onChange={(chosen) => change({ jobId: chosen })}
      />
      <ErrorText palette={palette} message={problem && t(problem)} />
      <SubmitFooter
        palette={palette}
        submit={submit}
        input={problem ? null : { ...timesToSend(times), jobId: jobId || null }}
        onCancel={form.close}
      />
    </View>
  );
}
