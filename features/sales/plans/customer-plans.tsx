import { useRouter } from 'expo-router';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { Badge, Card, formatDate, ListRow, type Palette, ReadSection, type } from '@/ui';
import { AddLink } from '../add-link';
import { agreementStatus } from './agreement-status';
import { type Agreement, useCustomerAgreements } from './agreements';

interface CustomerPlansProps {
  customer: { id: string };
  canWrite: boolean;
  palette: Palette;
}

/** The plans that a customer is on, and those that have ended. */
export function CustomerPlans({ customer, canWrite, palette }: CustomerPlansProps) {
  const t = useT();
  const agreements = useCustomerAgreements(customer.id);
  const hasRows = Boolean(agreements.data?.length);
  return (
    <Card
      palette={palette}
      title={t('maintenancePlans.title')}
      action={
        canWrite && (
          <AddLink
            palette={palette}
            label={t('maintenancePlans.agreement.addToAPlan')}
            href={`/agreement/new?customerId=${customer.id}`}
          />
        )
      }
      rows={hasRows}
    >
      <ReadSection palette={palette} read={agreements} rows={hasRows}>
        {(list) =>
          hasRows ? (
            <View>
              {list.map((agreement, index) => (
                <AgreementRow
                  key={agreement.id}
                  palette={palette}
                  agreement={agreement}
                  last={index === list.length - 1}
                />
              ))}
            </View>
          ) : (
            <Text style={[type.caption, { color: palette.mutedForeground }]}>
              {t('maintenancePlans.agreement.notOnAPlan')}
            </Text>
          )
        }
      </ReadSection>
    </Card>
  );
}

interface AgreementRowProps {
  palette: Palette;
  agreement: Agreement;
  last: boolean;
}

function AgreementRow({ palette, agreement, last }: AgreementRowProps) {
  const t = useT();
  const router = useRouter();
  const { id, planName, status } = agreement;
  const { label, tone } = agreementStatus(status);
  return (
    <ListRow
      palette={palette}
      title={planName}
      subtitle={useStanding(agreement)}
      trailing={
        <Badge
          palette={palette}
          label={t(status === 'pending' ? 'mobile.customer.planStatusPending' : label)}
          tone={tone}
        />
      }
      last={last}
      onPress={() => router.navigate(`/agreement/${id}`)}
    />
  );
}

/** What comes next, or when it ended. */
function useStanding({ status, nextVisitOn, renewsOn }: Agreement): string {
  const t = useT();
  const day = (date: string) => ({ date: formatDate(date, { year: 'always' }) });
  if (status === 'pending') return t('maintenancePlans.agreement.statusPending');
  if (status !== 'active') return t('maintenancePlans.agreement.endedOn', day(renewsOn));
  return nextVisitOn
    ? t('maintenancePlans.agreement.nextVisitOn', day(nextVisitOn))
    : t('maintenancePlans.agreement.noVisitDue');
}
