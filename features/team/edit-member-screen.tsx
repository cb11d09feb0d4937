import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { FormScreen, SubmitFooter, useEdits, useSubmit, useWayBack } from '@/ui';
import { MemberFormPage, type MemberFormProps } from './member-form-page';
import { PersonalDetailsFields, personFields, personInput } from './personal-details';
import { useSaveMemberDetails } from './team-members';

/** What is kept of a member, for the managers and the member. */
export function EditTeamMemberScreen() {
  const t = useT();
  return (
    <MemberFormPage
      title={t('team.detail.personalDetails')}
      couldNotLoad={t('mobile.member.couldNotLoad')}
      form={DetailsForm}
    />
  );
}

function DetailsForm({ palette, record: member }: MemberFormProps) {
  const t = useT();
  const manages = useMay('team:manage');
  const goBack = useWayBack(`/team/${member.id}`);
  const save = useSubmit(useSaveMemberDetails(member.id), {
    label: t('common.save'),
    leave: goBack,
    done: () => ({ title: t('mobile.profile.saved'), variant: 'success' }),
  });
  const form = useEdits(personFields(member), save);
  return (
    <FormScreen
      palette={palette}
      footer={<SubmitFooter palette={palette} submit={save} input={personInput(form.fields)} />}
    >
      <PersonalDetailsFields palette={palette} form={form} isNameFixed={!manages} />
    </FormScreen>
  );
}
