import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Badge,
  Button,
  Card,
  CardTitle,
  DetailRow,
  ListPage,
  type Palette,
  PermittedScreen,
  spacing,
  type,
  useListView,
  usePalette,
} from '@/ui';
import { type SoldPlan, useMaintenancePlans, usePlanPrice } from '../maintenance-plans';
import { PlanTerms } from './plan-terms';

export function MaintenancePlansScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('maintenancePlans.title')}
      permission="services:read"
      refusal={t('mobile.planList.noPermission')}
    >
      <Plans />
    </PermittedScreen>
  );
}

const FILTERS = [
  { value: 'all', label: 'mobile.planList.allPlans' },
  { value: 'active', label: 'mobile.planList.onSale' },
  { value: 'retired', label: 'vehicles.status.retired' },
] as const;

function Plans() {
  const palette = usePalette();
  const t = useT();
  const view = useListView();
  const [filter, setFilter] = useState('all');
  const plans = useMaintenancePlans();
  const canWrite = useMay('services:write');
  const searched = view.search.toLowerCase();
  const shown = (plans.data ?? []).filter(
    ({ name, description, isActive }) =>
      (filter === 'all' || isActive === (filter === 'active')) &&
      [name, description].some((text) => text.toLowerCase().includes(searched)),
  );
  const addLabel = t('mobile.planList.add');
  return (
    <ListPage
      palette={palette}
      view={view}
      read={{ ...plans, items: shown }}
      row={(plan) => <PlanCard palette={palette} plan={plan} canWrite={canWrite} />}
      searchPlaceholder={t('mobile.planList.searchPlaceholder')}
      filters={[
        {
          label: t('activity.show'),
          value: filter,
          neutral: 'all',
          options: FILTERS.map(({ value, label }) => ({ value, label: t(label) })),
          onChange: setFilter,
        },
      ]}
      couldNotLoad={t('mobile.dashboard.couldNotLoad')}
      noMatch={t('priceBook.noMatchFilters')}
      empty={{ title: t('maintenancePlans.emptyTitle'), body: t('maintenancePlans.emptyBody') }}
      add={canWrite && { href: '/maintenance-plans/new', label: addLabel, invitation: addLabel }}
    />
  );
}

interface PlanCardProps {
  palette: Palette;
  plan: SoldPlan;
  canWrite: boolean;
}

function PlanCard({ palette, plan, canWrite }: PlanCardProps) {
  const t = useT();
  const router = useRouter();
  const priceOf = usePlanPrice();
  const { id, name, description, isActive, subscriberCount } = plan;
  const ink = { color: palette.foreground };
  return (
    <Card palette={palette} style={styles.card}>
      <CardTitle small palette={palette} title={name}>
        {!isActive && <Badge palette={palette} label={t('maintenancePlans.notForSale')} />}
      </CardTitle>
      <Text style={[type.body, ink]}>{priceOf(plan)}</Text>
      {description !== '' && <Text style={[type.body, ink]}>{description}</Text>}
      <View>
        <PlanTerms palette={palette} terms={plan} />
        <DetailRow
          numeric
          palette={palette}
          label={t('maintenancePlans.onThisPlanLabel')}
          value={String(subscriberCount)}
        />
      </View>
      {canWrite && (
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('mobile.planList.edit')}
          onPress={() => router.navigate(`/maintenance-plans/${id}`)}
        />
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: spacing.lg, marginTop: spacing.md },
});
