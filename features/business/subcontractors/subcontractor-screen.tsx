import { Stack, useLocalSearchParams } from 'expo-router';
import { Text } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { InsuranceBadge } from '@/features/jobs/insurance-badge';
import {
  companyAndTrade,
  type SubcontractorDetail,
  useDeactivateSubcontractor,
  useSubcontractor,
} from '@/features/jobs/subcontractors';
import { useContactLinks } from '@/features/sales/contact-links';
import { toCents } from '@/rules';
import {
  Action,
  ActionRow,
  Card,
  CardTitle,
  DeleteButton,
  DetailRow,
  formatCurrency,
  HeaderButton,
  type Palette,
  PermittedScreen,
  ReadPage,
  RefreshControl,
  Screen,
  type,
  usePalette,
  usePullToRefresh,
  useSubmit,
  useWayBack,
} from '@/ui';

/** One subcontractor: how to reach them, what they usually cost, and whether they are insured. */
export function SubcontractorScreen() {
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <PermittedScreen
      title={t('subcontractors.onJob.choose')}
      permission="team:manage"
      refusal={t('mobile.subDetail.noPermission')}
    >
      <SubcontractorPage key={id} id={id} />
    </PermittedScreen>
  );
}

function SubcontractorPage({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const read = useSubcontractor(id);
  const pull = usePullToRefresh(read);
  return (
    <>
      <Stack.Screen
        options={{
          title: read.data?.name ?? t('subcontractors.onJob.choose'),
          headerRight: () =>
            read.data && (
              <HeaderButton
                icon="create-outline"
                label={t('common.edit')}
                href={`/subcontractors/edit/${id}`}
                color={palette.foreground}
              />
            ),
        }}
      />
      <ReadPage
        palette={palette}
        read={read}
        couldNotLoad={t('mobile.plan.loadError')}
        missing={{ title: t('mobile.plan.loadError'), body: t('mobile.subcontractor.gone') }}
      >
        {(person) => (
          <Screen palette={palette} scroll refreshControl={<RefreshControl palette={palette} {...pull} />}>
            <Identity palette={palette} person={person} />
            <Rates palette={palette} person={person} />
            {person.notes && (
              <Card palette={palette} title={t('common.notes')}>
                <Text selectable style={[type.body, { color: palette.foreground }]}>
                  {person.notes}
                </Text>
              </Card>
            )}
            <StopUsing palette={palette} person={person} />
          </Screen>
        )}
      </ReadPage>
    </>
  );
}

interface PersonProps {
  palette: Palette;
  person: SubcontractorDetail;
}

function Identity({ palette, person }: PersonProps) {
  const t = useT();
  const contact = useContactLinks();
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
        <Action
          palette={palette}
          icon="call-outline"
          label={t('dashboard.call')}
          disabled={!phone}
          onPress={() => phone && contact.call(phone)}
        />
        <Action
          palette={palette}
          icon="chatbubble-outline"
          label={t('customers.detail.messages.channel.sms')}
          disabled={!phone}
          onPress={() => phone && contact.text(phone)}
        />
        <Action
          palette={palette}
          icon="mail-outline"
          label={t('common.email')}
          disabled={!email}
          onPress={() => email && contact.email(email)}
        />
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
