import { useState } from 'react';
import { Text } from 'react-native';
import { useBusinessClock } from '@/data/business-settings';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  type Times,
  TimesFields,
  timesOfNow,
  timesProblem,
  timesToSend,
} from '@/features/planning/hand-entered-times';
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
  useEdits,
  useSubmit,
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

interface Entry {
  times: Times;
  entryType: TimeEntryType;
  memberId: string;
}

/** Nothing was chosen yet: the form shows the last entry, or the time of day. */
const NOTHING: { entry: Entry | null } = { entry: null };

/** What was chosen stays when the form is closed. */
function TimeForm({ palette, jobId, zone }: LogTimeProps & { zone: string }) {
  const t = useT();
  const canManageTeam = useMay('team:manage');
  const [isOpen, setOpen] = useState(false);
  const [last, setLast] = useState<Entry>(() => ({
    times: timesOfNow(zone),
    entryType: 'work',
    memberId: MINE,
  }));
  const label = t('jobs.timeTracking.manualEntry.add');
  const add = useSubmit(useAddManualTime(jobId, zone), {
    label,
    leave: () => setOpen(false),
    done: (_answer, { clockInLocal, clockOutLocal }) => {
      const [from, to] = [clockInLocal.slice(11), clockOutLocal?.slice(11)];
      return {
        title: t('mobile.member.entryAdded'),
        description: to ? `${from} – ${to}` : t('mobile.jobTime.fromInProgress', { when: from }),
        variant: 'success',
      };
    },
  });
  const { fields, edit } = useEdits(NOTHING, add);
  const { times, entryType, memberId } = fields.entry ?? last;
  const change = (chosen: Partial<Entry>) => edit({ entry: { times, entryType, memberId, ...chosen } });
  const { data: running } = useOpenTimeEntry(memberId === MINE ? undefined : memberId);
  if (!isOpen) {
    return (
      <Card palette={palette}>
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.jobTime.manualHint')}
        </Text>
        <Button variant="quiet" size="small" palette={palette} label={label} onPress={() => setOpen(true)} />
      </Card>
    );
  }

  const send: typeof add.send = (input) => {
    // Also a time that nobody has touched stays as it was pressed.
    change({});
    setLast({ times: { ...times, end: null }, entryType, memberId });
    add.send(input);
  };
  const problem = timesProblem(times, zone, running ? [{ ...running, clockOut: null }] : []);
  const whose = memberId === MINE ? {} : { teamMemberId: memberId };
  return (
    <Card palette={palette} title={label}>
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
        submit={{ ...add, send }}
        input={problem ? null : { ...whose, ...timesToSend(times), entryType }}
        onCancel={() => setOpen(false)}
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
