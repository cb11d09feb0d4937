import { Text } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { InsuranceBadge } from '@/features/jobs/subcontractors/insurance-badge';
import {
  companyAndTrade,
  type SubcontractorDetail,
  useDeactivateSubcontractor,
  useSubcontractor,
} from '@/features/jobs/subcontractors/subcontractors';
import { ContactAction } from '@/features/sales/contact-action';
import { toCents } from '@/rules';
import {
  ActionRow,
  Card,
  CardTitle,
  DeleteButton,
  DetailRow,
  formatCurrency,
  NotesCard,
  type Palette,
  RecordHeader,
  RecordPage,
  RecordScreen,
  type,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';

/** One subcontractor: how to reach them, what they usually cost, and whether they are insured. */
export function SubcontractorScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('subcontractors.onJob.choose')}
      permission="team:manage"
      refusal={t('mobile.subDetail.noPermission')}
      page={SubcontractorPage}
    />
  );
}

function SubcontractorPage({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const read = useSubcontractor(id);
  return (
    <>
      <RecordHeader
        title={read.data?.name ?? t('subcontractors.onJob.choose')}
        edit={read.data && { label: t('common.edit'), href: `/subcontractors/edit/${id}` }}
      />
      <RecordPage
        palette={palette}
        read={read}
        couldNotLoad={t('mobile.plan.loadError')}
        missing={{ body: t('mobile.subcontractor.gone') }}
      >
        {(person) => (
          <>
            <Identity palette={palette} person={person} />
            <Rates palette={palette} person={person} />
            <NotesCard palette={palette} notes={person.notes} />
            <StopUsing palette={palette} person={person} />
          </>
        )}
      </RecordPage>
    </>
  );
}

interface PersonProps {
  palette: Palette;
  person: SubcontractorDetail;
}

function Identity({ palette, person }: PersonProps) {
  const t = useT();
  const { name, phone, email, insuranceExpiresOn } = person;
  return (
    <Card palette={palette}>
      <CardTitle
        palette={palette}
        title={name}
        detail={companyAndTrade(person) || t('mobile.subDetail.noCompany')}
      />
      <InsuranceBadge palette={palette} expiresOn={insuranceExpiresOn} />
      <ActionRow>
        <ContactAction palette={palette} way="call" to={phone} />
        <ContactAction palette={palette} way="text" to={phone} />
        <ContactAction palette={palette} way="email" to={email} />
      </ActionRow>
      {phone && <DetailRow numeric palette={palette} label={t('common.phone')} value={phone} />}
      {email && <DetailRow palette={palette} label={t('common.email')} value={email} />}
    </Card>
  );
}

function Rates({ palette, person: { dayRate, hourlyRate } }: PersonProps) {
  const t = useT();
  const currency = useCurrency();
  if (dayRate === null && hourlyRate === null) return null;
  const rate = (label: string, amount: number | null) =>
    amount !== null && (
      <DetailRow numeric palette={palette} label={label} value={formatCurrency(toCents(amount), currency)} />
    );
  return (
    <Card palette={palette} title={t('mobile.subDetail.usualRates')}>
      {rate(t('subcontractors.dayRate'), dayRate)}
      {rate(t('subcontractors.hourlyRate'), hourlyRate)}
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.subDetail.ratesHint')}
      </Text>
    </Card>
  );
}

function StopUsing({ palette, person: { id, name } }: PersonProps) {
  const t = useT();
  const retire = useSubmit(useDeactivateSubcontractor(id), {
    label: t('mobile.subDetail.stopUsingThem'),
    leave: useWayBack('/subcontractors'),
    done: () => ({ title: t('mobile.subcontractor.takenOffList', { name }) }),
  });
  return (
    <DeleteButton
      palette={palette}
      submit={retire}
      question={{
        title: t('mobile.subcontractor.stopUsing', { name }),
        message: t('mobile.subDetail.retireBody'),
        cancelLabel: t('mobile.customer.keepThem'),
        confirmLabel: t('mobile.subDetail.stopUsing'),
      }}
    />
  );
}
