import { useT } from '@/data/translation';
import {
  Card,
  Field,
  FormScreen,
  PermittedScreen,
  ReadSection,
  SubmitFooter,
  TickRow,
  useEdits,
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

const NOBODY_YET = { fullName: '', email: '', roleId: null as string | null };

function Invitation() {
  const palette = usePalette();
  const t = useT();
  const goBack = useWayBack('/team');
  const invite = useSubmit(useInviteTeamMember(), {
    label: t('team.sendInvite'),
    leave: goBack,
    done: (_answer, sent) => ({
      title: t('team.invitedSuccess'),
      description: t('mobile.invite.canSetPassword', { email: sent.email }),
      variant: 'success',
    }),
  });
  const { fields, text, edit } = useEdits(NOBODY_YET, invite);
  const roles = useBusinessRoles();
  const roleId = fields.roleId ?? roles.data?.[0]?.id;
  const [fullName, email] = [fields.fullName.trim(), fields.email.trim()];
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
          {...text('fullName')}
          palette={palette}
          label={t('team.fullName')}
          placeholder={t('mobile.invite.namePlaceholder')}
          autoCapitalize="words"
          autoComplete="off"
        />
        <Field
          {...text('email')}
          palette={palette}
          label={t('common.email')}
          placeholder="sam@example.com"
          hint={t('mobile.invite.emailHint')}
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
                onPress={() => edit({ roleId: role.id })}
              />
            ))
          }
        </ReadSection>
      </Card>
    </FormScreen>
  );
}
