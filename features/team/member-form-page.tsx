import { useLocalSearchParams } from 'expo-router';
import type { ComponentType } from 'react';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { useT } from '@/data/translation';
import { type Palette, PermittedScreen, ReadPage, usePalette } from '@/ui';
import { type TeamMemberDetail, useTeamMember } from './team-members';

export interface MemberFormProps {
  palette: Palette;
  member: TeamMemberDetail;
}

interface MemberFormPageProps {
  title: string;
  couldNotLoad: string;
  form: ComponentType<MemberFormProps>;
}

/** Where the member whom the path names, or a manager, changes the member's record. */
export function MemberFormPage({ title, ...page }: MemberFormPageProps) {
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <PermittedScreen title={title} permission="team:manage" isOwn={useMyTeamMemberId() === id}>
      <StoredMember key={id} id={id} {...page} />
    </PermittedScreen>
  );
}

function StoredMember({ id, couldNotLoad, form: Form }: Omit<MemberFormPageProps, 'title'> & { id: string }) {
  const palette = usePalette();
  const t = useT();
  return (
    <ReadPage
      palette={palette}
      read={useTeamMember(id)}
      couldNotLoad={couldNotLoad}
      missing={{ body: t('mobile.member.noLongerExists') }}
    >
      {(member) => <Form palette={palette} member={member} />}
    </ReadPage>
  );
}
