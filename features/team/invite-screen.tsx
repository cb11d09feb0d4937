import { useState } from 'react';
import { useT } from '@/data/translation';
import {
  Card,
  Field,
  FormScreen,
  PermittedScreen,
  ReadSection,
  SubmitFooter,
  TickRow,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { useBusinessRoles, useInviteTeamMember } from './team-members';

/** Brings somebody new into the business. */
export function InviteTeamMemberScreen() {
  const t = useT();
  return (
    <PermittedScreen title={t('team.inviteMember')} permission="team:invite">
      <Invitation />
    </PermittedScreen>
  );
}

function Invitation() {
  const palette = usePalette();
  const t = useT();
  const goBack = useWayBack('/team');
  const [name, setName] = useState('');
  const [address, setAddress] = useState('');
  const [chosen, setChosen] = useState<string | null>(null);
  const roles = useBusinessRoles();
  const roleId = chosen ?? roles.data?.[0]?.id;
  const [fullName, email] = [name.trim(), address.trim()];
  const invite = useSubmit(useInviteTeamMember(), {
    label: t('team.sendInvite'),
    leave: goBack,
    done: (_answer, sent) => ({
      title: t('team.invitedSuccess'),
      description: t('mobile.invite.canSetPassword', { email: sent.email }),
      variant: 'success',
    }),
  });
  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          submit={invite}
          input={fullName && email && roleId ? { fullName, email, roleId } : null}
        />
      }
    >
      <Card palette={palette} title={t('mobile.subcontractor.who')}>
        <Field
          palette={palette}
          label={t('team.fullName')}
          placeholder={t('mobile.invite.namePlaceholder')}
          value={name}
          onChangeText={setName}
          autoCapitalize="words"
          autoComplete="off"
        />
        <Field
          palette={palette}
          label={t('common.email')}
          placeholder="sam@example.com"
          hint={t('mobile.invite.emailHint')}
          value={address}
          onChangeText={setAddress}
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
        />
      </Card>
      <Card palette={palette} title={t('common.role')}>
        <ReadSection palette={palette} read={roles}>
          {(all) =>
            all.map((role) => (
              <TickRow
                role="radio"
                key={role.id}
                palette={palette}
                label={role.name}
                detail={t('mobile.invite.permissionsCount', { count: role.permissions.length })}
                ticked={role.id === roleId}
                onPress={() => setChosen(role.id)}
              />
            ))
          }
        </ReadSection>
      </Card>
    </FormScreen>
  );
}
