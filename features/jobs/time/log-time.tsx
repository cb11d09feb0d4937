import { Text } from 'react-native';
import { useBusinessClock } from '@/data/business-settings';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { TimesFields, timesProblem, timesToSend, useTimesForm } from '@/features/planning/hand-entered-times';
import { type TimeEntryType, useOpenTimeEntry } from '@/features/planning/time-clock';
import {
  Button,
  Card,
  ErrorText,
  type Palette,
  ReadSection,
  Segmented,
  Select,
  SubmitFooter,
  type,
} from '@/ui';
import { useAssignableMembers } from '../assignable-members';
import { useAddManualTime } from './job-time-writes';

interface LogTimeProps {
  palette: Palette;
  jobId: string;
}

/** Adds time that was not clocked. */
export function LogTime({ palette, jobId }: LogTimeProps) {
  const clock = useBusinessClock();
  return (
    <ReadSection palette={palette} read={clock}>
      {(zone) => zone && <TimeForm palette={palette} jobId={jobId} zone={zone} />}
    </ReadSection>
  );
}

const MINE = '__mine__';

const MINE_AT_WORK: { entryType: TimeEntryType; memberId: string } = { entryType: 'work', memberId: MINE };

function TimeForm({ palette, jobId, zone }: LogTimeProps & { zone: string }) {
  const t = useT();
  const canManageTeam = useMay('team:manage');
  const form = useTimesForm(useAddManualTime(jobId, zone), zone, MINE_AT_WORK);
  const { change, submit } = form;
  const { times, entryType, memberId } = form.entry;
  const { data: running } = useOpenTimeEntry(memberId === MINE ? undefined : memberId);
  if (!form.isOpen) {
    return (
      <Card palette={palette}>
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.jobTime.manualHint')}
        </Text>
        <Button variant="quiet" size="small" palette={palette} label={submit.label} onPress={form.open} />
      </Card>
    );
  }

  const problem = timesProblem(times, zone, running ? [{ ...running, clockOut: null }] : []);
  const whose = memberId === MINE ? {} : { teamMemberId: memberId };
  return (
    <Card palette={palette} title={submit.label}>
      {canManageTeam && (
        <Whose palette={palette} value={memberId} onChange={(chosen) => change({ memberId: chosen })} />
      )}
      <Segmented
        palette={palette}
        label={t('common.type')}
        value={entryType}
        options={[
          { value: 'work', label: t('jobs.timeTracking.manualEntry.typeWork') },
          { value: 'break', label: t('jobs.timeTracking.manualEntry.typeBreak') },
          { value: 'travel', label: t('jobs.timeTracking.manualEntry.typeTravel') },
        ]}
        onChange={(chosen) => change({ entryType: chosen })}
      />
      <TimesFields
        palette={palette}
        times={times}
        runsOn={t('jobs.timeTracking.inProgress')}
        onChange={(chosen) => change({ times: chosen })}
      />
      <ErrorText palette={palette} message={problem && t(problem)} />
      <SubmitFooter
        palette={palette}
        submit={submit}
        input={problem ? null : { ...whose, ...timesToSend(times), entryType }}
        onCancel={form.close}
      />
    </Card>
  );
}

interface WhoseProps {
  palette: Palette;
  value: string;
  onChange: (memberId: string) => void;
}

/** For whom the time is; nothing to choose in a business of one. */
function Whose({ palette, value, onChange }: WhoseProps) {
  const t = useT();
  const ownId = useMyTeamMemberId();
  const members = useAssignableMembers();
  return (
    <ReadSection palette={palette} read={members}>
      {(all) =>
        all.length > 1 && (
          <Select
            searchable
            palette={palette}
            label={t('jobs.timeTracking.manualEntry.teamMember')}
            searchPlaceholder={t('team.searchAriaLabel')}
            value={value}
            options={[
              { value: MINE, label: t('mobile.jobTime.mine') },
              ...all
                .filter(({ id }) => id !== ownId)
                .map(({ id, fullName }) => ({ value: id, label: fullName })),
            ]}
            onChange={onChange}
          />
        )
      }
    </ReadSection>
  );
}
