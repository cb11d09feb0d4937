import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { useToday } from '@/features/jobs/today';
import { Card, formatDay, formatDayRange, type Palette, StillReading, spacing, type } from '@/ui';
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
  const isOff = ({ startDate, endDate }: TimeOffRequest) => startDate <= today && today <= endDate;
  const list = (requests: TimeOffRequest[], describe: (request: TimeOffRequest) => string) =>
    requests.map((request, index) => (
      <PersonRow
        key={request.id}
        palette={palette}
        fullName={request.memberName}
        avatarUrl={members.find(({ id }) => id === request.teamMemberId)?.avatarUrl}
        avatarSize={28}
        detail={describe(request)}
        last={index === requests.length - 1}
      />
    ));
  const heading = (text: string) => (
    <Text
      style={[
        type.label,
        { paddingHorizontal: spacing.lg, paddingTop: spacing.md, color: palette.foreground },
      ]}
    >
      {text}
    </Text>
  );
  const none = (text: string) => (
    <Text
      style={[
        type.body,
        { paddingHorizontal: spacing.lg, paddingVertical: spacing.sm, color: palette.mutedForeground },
      ]}
    >
      {text}
    </Text>
  );
  const off = approved?.filter(isOff) ?? [];
  const upcoming = approved?.filter(({ startDate }) => startDate > today).slice(0, SOONEST) ?? [];
  return (
    <Card palette={palette} title={t('team.onVacationCard.title')} rows style={{ paddingBottom: spacing.sm }}>
      {approved && (
        <>
          {heading(t('team.onVacationCard.currentlyOff'))}
          {list(off, ({ endDate }) => t('mobile.team.awayUntil', { date: formatDay(endDate) }))}
          {off.length === 0 && none(t('team.onVacationCard.noOneOnVacation'))}
          {heading(t('team.onVacationCard.upcoming'))}
          {list(upcoming, ({ startDate, endDate }) => formatDayRange(startDate, endDate))}
          {upcoming.length === 0 && none(t('team.onVacationCard.noUpcomingVacation'))}
        </>
      )}
      <StillReading palette={palette} read={timeOff} />
    </Card>
  );
}
