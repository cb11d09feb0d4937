import { useLocalSearchParams } from 'expo-router';
import { Text } from 'react-native';
import { useBusinessTimezone } from '@/data/business-settings';
import { inEnglish, useT } from '@/data/translation';
import type { Translator } from '@/i18n';
import { initialSchedule, visitIntervalKey } from '@/rules';
import {
  Card,
  DateRangePicker,
  EmptyState,
  FormScreen,
  formatDate,
  type Palette,
  PermittedScreen,
  ReadPage,
  Screen,
  SubmitFooter,
  SwitchRow,
  TickRow,
  type,
  useEdits,
  usePalette,
  useSubmit,
  useToday,
  useWayBack,
} from '@/ui';
import { type CustomerDetail, useCustomer } from '../customer-record';
import { type MaintenancePlan, useMaintenancePlans, usePlanPrice } from '../maintenance-plans';
import { shortAddress } from '../property-address';
import { type Enrolment, useEnrolCustomer } from './agreements';

/** Puts a customer on a plan. */
export function EnrolScreen() {
  const t = useT();
  const { customerId = '' } = useLocalSearchParams<{ customerId?: string }>();
  return (
    <PermittedScreen
      title={t('maintenancePlans.agreement.addToAPlan')}
      permission="customers:write"
      refusal={t('mobile.newAgreement.noPermission')}
    >
      <Enrol key={customerId} customerId={customerId} />
    </PermittedScreen>
  );
}

function Enrol({ customerId }: { customerId: string }) {
  const palette = usePalette();
  const t = useT();
  const customer = useCustomer(customerId);
  const plans = useMaintenancePlans();
  return (
    <ReadPage
      palette={palette}
      read={customer}
      couldNotLoad={t('mobile.customer.couldNotLoad')}
      missing={{ title: t('mobile.customer.notHere'), body: t('mobile.customer.notHereBody') }}
    >
      {(record) => (
        <ReadPage palette={palette} read={plans} couldNotLoad={t('mobile.dashboard.couldNotLoad')}>
          {(all) => (
            <EnrolForm palette={palette} customer={record} plans={all.filter(({ isActive }) => isActive)} />
          )}
        </ReadPage>
      )}
    </ReadPage>
  );
}

const NOTHING_YET: Omit<Enrolment, 'startedOn'> & { startedOn: string | null } = {
  planId: '',
  /** Null for today, whenever that is. */
  startedOn: null,
  propertyId: null,
  autoRenew: true,
};

interface EnrolFormProps {
  palette: Palette;
  customer: CustomerDetail;
  /** Those on sale. */
  plans: MaintenancePlan[];
}

function EnrolForm({ palette, customer, plans }: EnrolFormProps) {
  const t = useT();
  const today = useToday(useBusinessTimezone());
  const nameOf = (planId: string) => plans.find(({ id }) => id === planId)?.name ?? '';
  const save = useSubmit(useEnrolCustomer(customer.id), {
    label: t('mobile.newAgreement.addButton'),
    leave: useWayBack(`/customer/${customer.id}`),
    done: (_answer, { planId }) => ({
      title: t('mobile.act.addedToName', { name: nameOf(planId) }),
      variant: 'success',
    }),
  });
  const { fields, edit } = useEdits(NOTHING_YET, save, { startedOn: (day) => day });
  const plan = plans.find(({ id }) => id === fields.planId) ?? (plans.length === 1 ? plans[0] : undefined);
  const { propertyId, autoRenew } = fields;
  const startedOn = fields.startedOn ?? today;

  if (plans.length === 0) {
    return (
      <Screen centred palette={palette}>
        <EmptyState
          palette={palette}
          title={t('mobile.newAgreement.nothingToPutOn')}
          body={t('mobile.newAgreement.noPlansBody')}
        />
      </Screen>
    );
  }
  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          submit={save}
          input={{ planId: plan?.id ?? '', startedOn, propertyId, autoRenew }}
          missing={plan ? null : 'mobile.newAgreement.choosePlan'}
        />
      }
    >
      <Card palette={palette} title={t('mobile.newAgreement.whichPlan')}>
        {plans.map((offer) => (
          <PlanChoice
            key={offer.id}
            palette={palette}
            plan={offer}
            chosen={offer === plan}
            onPress={() => edit({ planId: offer.id })}
          />
        ))}
      </Card>
      <Card palette={palette} title={t('maintenancePlans.agreement.startsLabel')}>
        <DateRangePicker
          single
          palette={palette}
          start={startedOn}
          end={startedOn}
          onChange={({ start }) => edit({ startedOn: start })}
        />
        {plan && (
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {firstDays(t, plan, startedOn, autoRenew)}
          </Text>
        )}
      </Card>
      {customer.properties.length > 1 && (
        <Card palette={palette} title={t('mobile.newAgreement.whichAddress')}>
          <TickRow
            role="radio"
            palette={palette}
            label={t('mobile.property.mainAddress')}
            ticked={propertyId === null}
            onPress={() => edit({ propertyId: null })}
          />
          {customer.properties.map(({ id, label, address }) => (
            <TickRow
              role="radio"
              key={id}
              palette={palette}
              label={label || shortAddress(address) || t('common.address')}
              ticked={propertyId === id}
              onPress={() => edit({ propertyId: id })}
            />
          ))}
        </Card>
      )}
      <Card palette={palette}>
        <SwitchRow
          palette={palette}
          label={t('maintenancePlans.agreement.renewAutomatically')}
          hint={t('mobile.newAgreement.renewHint')}
          value={autoRenew}
          onChange={(on) => edit({ autoRenew: on })}
        />
      </Card>
    </FormScreen>
  );
}

function firstDays(t: Translator, plan: MaintenancePlan, startedOn: string, autoRenew: boolean): string {
  const { nextInvoiceOn, nextVisitOn, renewsOn } = initialSchedule({ ...plan, startedOn });
  const [invoice, visit, end] = [nextInvoiceOn, nextVisitOn, renewsOn].map((day) =>
    formatDate(day, { year: 'always' }),
  );
  const labelled = [
    `${t('maintenancePlans.agreement.nextInvoiceLabel')}: ${invoice}`,
    `${t('maintenancePlans.agreement.nextVisitLabel')}: ${visit}`,
    `${t(`maintenancePlans.agreement.${autoRenew ? 'renewsLabel' : 'endsLabel'}`)}: ${end}`,
  ];
  return inEnglish(
    `First invoice on ${invoice}. First visit ${visit}. ${autoRenew ? 'Renews' : 'Ends'} ${end}.`,
    labelled.join(' · '),
  );
}

interface PlanChoiceProps {
  palette: Palette;
  plan: MaintenancePlan;
  chosen: boolean;
  onPress: () => void;
}

function PlanChoice({ palette, plan, chosen, onPress }: PlanChoiceProps) {
  const t = useT();
  const priceOf = usePlanPrice();
  const { name, visitIntervalMonths: months, discountPercent: percent } = plan;
  const offer = [
    priceOf(plan),
    t(`maintenancePlans.visitsPhrase.${visitIntervalKey(months)}`, { months }),
    ...(percent > 0 ? [t('maintenancePlans.agreement.discountOffOtherWork', { percent })] : []),
  ];
  return (
    <TickRow
      role="radio"
      palette={palette}
      label={name}
      detail={offer.join(' · ')}
      ticked={chosen}
      onPress={onPress}
    />
  );
}
