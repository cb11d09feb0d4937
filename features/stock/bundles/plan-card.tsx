import { Text } from 'react-native';
import type { Read } from '@/data/reading/read-problem';
import { inEnglish, useT } from '@/data/translation';
import { type MaintenancePlan, usePlanPrice } from '@/features/sales/maintenance-plans';
import { discountedPlanPriceCents } from '@/rules';
import { AmountField, Card, type Edits, type Palette, ReadSection, TickRow, type } from '@/ui';
import { numberIn } from '../typed-number';
import { type BundleFields, offered } from './bundle-form';

interface PlanCardProps {
  palette: Palette;
  form: Edits<BundleFields>;
  plans: Read<MaintenancePlan[]>;
}

/** A maintenance plan that customers get with the bundle; there is no card while the business sells none. */
export function PlanCard({ palette, form, plans }: PlanCardProps) {
  const t = useT();
  if (plans.data ? offered(plans.data).length === 0 : !plans.isError) return null;
  return (
    <Card palette={palette} title={t('mobile.bundle.throwInPlan')}>
      <ReadSection palette={palette} read={plans}>
        {(all) => <PlanChoice palette={palette} form={form} plans={offered(all)} />}
      </ReadSection>
    </Card>
  );
}

interface PlanChoiceProps {
  palette: Palette;
  form: Edits<BundleFields>;
  plans: MaintenancePlan[];
}

function PlanChoice({ palette, form, plans }: PlanChoiceProps) {
  const t = useT();
  const priceOf = usePlanPrice();
  const quiet = [type.caption, { color: palette.mutedForeground }];
  const chosen = plans.find(({ id }) => id === form.fields.planId);
  const percent = numberIn(form.fields.planDiscount);
  return (
    <>
      <TickRow
        role="radio"
        palette={palette}
        label={t('bundles.plan.none')}
        ticked={!chosen}
        onPress={() => form.edit({ planId: null })}
      />
      {plans.map((plan) => (
        <TickRow
          role="radio"
          key={plan.id}
          palette={palette}
          label={t('bundles.plan.option', { name: plan.name, price: priceOf(plan) })}
          ticked={plan === chosen}
          onPress={() => form.edit({ planId: plan.id })}
        />
      ))}
      {chosen && (
        <>
          <AmountField
            {...form.text('planDiscount')}
            fine
            palette={palette}
            label={t('mobile.bundle.offThePlan')}
            hint={inEnglish(
              'Percent. Zero means they pay the full plan price.',
              t('mobile.catalogue.markupPercent'),
            )}
          />
          <Text style={[type.body, { color: palette.foreground }]}>
            {percent > 0
              ? t('bundles.plan.theyPayInsteadOf', {
                  price: priceOf({
                    ...chosen,
                    priceCents: discountedPlanPriceCents(chosen.priceCents, percent),
                  }),
                  full: priceOf(chosen),
                })
              : t('bundles.plan.theyPay', { price: priceOf(chosen) })}
          </Text>
          <Text style={quiet}>{t('bundles.plan.notInBundlePrice')}</Text>
        </>
      )}
    </>
  );
}
