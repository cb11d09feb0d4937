import { useLocalSearchParams } from 'expo-router';
import type { ComponentProps } from 'react';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { useT } from '@/data/translation';
import { type EditFormProps, EditPage } from '@/ui';
import { type TeamMemberDetail, teamMemberRecord } from './team-members';

export type MemberFormProps = EditFormProps<TeamMemberDetail>;

type MemberFormPageProps = Pick<
  ComponentProps<typeof EditPage<TeamMemberDetail>>,
  'title' | 'couldNotLoad' | 'form'
>;

/** Where the member whom the path names, or a manager, changes the member's record. */
export function MemberFormPage(props: MemberFormPageProps) {
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <EditPage
      {...props}
      permission="team:manage"
      isOwn={useMyTeamMemberId() === id}
      record={teamMemberRecord}
      missing={{ body: t('mobile.member.noLongerExists') }}
    />
  );
}
