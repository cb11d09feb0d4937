import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { Card, formatDay, formatDayRange, type Palette, StillReading, spacing, type, useToday } from '@/ui';
import { PersonRow } from './person-row';
import type { TeamMember } from './team-members';
import { type TimeOffRequest, useTimeOff } from './time-off';

const SOONEST = 5;

/** Who is off today, and who will be next. */
export function AwayCard({ palette, members }: { palette: Palette; members: readonly TeamMember[] }) {
  const t = useT();
  const today = useToday();
  const timeOff = useTimeOff();
  const approved = timeOff.data?.filter(({ status }) => status === 'approved');
  const group = { palette, members };
  return (
    <Card palette={palette} title={t('team.onVacationCard.title')} rows style={{ paddingBottom: spacing.sm }}>
      {approved && (
        <>
          <Group
            {...group}
            title={t('team.onVacationCard.currentlyOff')}
            none={t('team.onVacationCard.noOneOnVacation')}
            requests={approved.filter(({ startDate, endDate }) => startDate <= today && today <= endDate)}
            describe={({ endDate }) => t('mobile.team.awayUntil', { date: formatDay(endDate) })}
          />
          <Group
            {...group}
            title={t('team.onVacationCard.upcoming')}
            none={t('team.onVacationCard.noUpcomingVacation')}
            requests={approved.filter(({ startDate }) => startDate > today).slice(0, SOONEST)}
            describe={({ startDate, endDate }) => formatDayRange(startDate, endDate)}
          />
        </>
      )}
      <StillReading palette={palette} read={timeOff} />
    </Card>
  );
}

interface GroupProps {
  palette: Palette;
  members: readonly TeamMember[];
  title: string;
  /** Says that there is nobody. */
  none: string;
  requests: readonly TimeOffRequest[];
  describe: (request: TimeOffRequest) => string;
}

function Group({ palette, members, title, none, requests, describe }: GroupProps) {
  const inset = { paddingHorizontal: spacing.lg };
  return (
    <>
      <Text style={[type.label, inset, { paddingTop: spacing.md, color: palette.foreground }]}>{title}</Text>
      {requests.map((request, index) => (
        <PersonRow
          key={request.id}
          palette={palette}
          fullName={request.memberName}
          avatarUrl={members.find(({ id }) => id === request.teamMemberId)?.avatarUrl}
          avatarSize={28}
          detail={describe(request)}
          last={index === requests.length - 1}
        />
      ))}
      {requests.length === 0 && (
        <Text style={[type.body, inset, { paddingVertical: spacing.sm, color: palette.mutedForeground }]}>
          {none}
        </Text>
      )}
    </>
  );
}
