import { useLocalSearchParams } from 'expo-router';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { RecordHeader, RecordPage, usePalette } from '@/ui';
import { CalendarSync } from './calendar-sync';
import { MemberCommission } from './member-commission';
import { MemberDetails, MemberHours, MemberSkills, MemberTimeOff } from './member-facts';
import { MemberIdentity } from './member-identity';
import { ManageMember } from './member-role';
import { MemberTime } from './member-time';
import { MemberWorkCards } from './member-work-cards';
import { useTeamMember } from './team-members';

/** One member's record: all of it for themself and the managers, for everybody else what colleagues may know. */
export function TeamMemberScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <TeamMemberPage key={id} id={id} />;
}

function TeamMemberPage({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const manages = useMay('team:manage');
  const seesJobs = useMay('jobs:read');
  const isOwn = useMyTeamMemberId() === id;
  const isOpen = manages || isOwn;
  const read = useTeamMember(id);
  return (
    <>
      <RecordHeader title={read.data?.fullName ?? t('jobs.timeTracking.manualEntry.teamMember')} />
      <RecordPage
        palette={palette}
        read={read}
        couldNotLoad={t('mobile.member.couldNotLoad')}
        missing={{ body: t('mobile.gone.teamMember') }}
      >
        {(member) => (
          <>
            <MemberIdentity palette={palette} member={member} isOwn={isOwn} />
            {seesJobs && <MemberWorkCards palette={palette} memberId={id} isOwn={isOwn} />}
            {isOpen && <MemberDetails palette={palette} member={member} />}
            {isOpen && <MemberCommission palette={palette} memberId={id} canEdit={manages} />}
            <MemberSkills palette={palette} memberId={id} />
            <MemberTime palette={palette} memberId={id} isOwn={isOwn} canEdit={isOpen} />
            <MemberHours palette={palette} member={member} canEdit={isOpen} />
            <MemberTimeOff palette={palette} memberId={id} seesAll={isOpen} />
            {isOwn && <CalendarSync palette={palette} member={member} />}
            {manages && member.role !== 'owner' && <ManageMember palette={palette} member={member} />}
          </>
        )}
      </RecordPage>
    </>
  );
}
