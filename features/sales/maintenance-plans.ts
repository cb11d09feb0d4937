import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiPatch, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, idsOf, supabase } from '@/data/backend';
import { useCurrency } from '@/data/business-settings';
import { readAll } from '@/data/reading/read-all';
import type { RecordKind } from '@/data/reading/use-record';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { formatCurrency } from '@/ui';

export type BillingInterval = 'monthly' | 'quarterly' | 'yearly';

/** What customers pay regularly for, to have their equipment looked after. */
export interface MaintenancePlan {
  id: string;
  name: string;
  /** What the customer buys. */
  description: string;
  /** Of one billing period. */
  priceCents: number;
  billingInterval: BillingInterval;
  visitIntervalMonths: number;
  /** What a visit covers. */
  visitSummary: string;
  /** Off the customer's other jobs. */
  discountPercent: number;
  /** How many jobs get the discount; null for all of them. */
  discountJobLimit: number | null;
  termMonths: number;
  /** It is on sale. */
  isActive: boolean;
}

export interface SoldPlan extends MaintenancePlan {
  /** How many agreements run on it. */
  subscriberCount: number;
}

const plansOf = (businessId: string) =>
  supabase
    .from('maintenance_plans')
    .select(
      `id, name, description, price_cents, billing_interval, visit_interval_months, visit_summary,
       discount_percent, discount_job_limit, term_months, is_active`,
    )
    .eq('business_id', businessId);

type PlanRow = NonNullable<Awaited<ReturnType<typeof plansOf>>['data']>[number];

const toPlan = (row: PlanRow): MaintenancePlan => ({
  id: row.id,
  name: row.name,
  description: row.description ?? '',
  priceCents: row.price_cents,
  billingInterval: row.billing_interval,
  visitIntervalMonths: row.visit_interval_months,
  visitSummary: row.visit_summary ?? '',
  discountPercent: Number(row.discount_percent),
  discountJobLimit: row.discount_job_limit,
  termMonths: row.term_months,
  isActive: row.is_active,
});

/** The business's plans by name, on sale or not. */
export function useMaintenancePlans() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['maintenance-plans', businessId],
    queryFn: () => fetchMaintenancePlans(businessId ?? ''),
    enabled: Boolean(businessId),
  });
}

async function fetchMaintenancePlans(businessId: string): Promise<SoldPlan[]> {
  const [plans, running] = await Promise.all([
    readAll(() => plansOf(businessId).order('name').order('id')),
    readAll(() =>
      supabase
        .from('customer_maintenance_plans')
        .select('plan_id')
        .match({ business_id: businessId, status: 'active' })
        .order('id'),
    ),
  ]);
  const subscribers = new Map<string | null, number>();
  for (const { plan_id } of running) subscribers.set(plan_id, (subscribers.get(plan_id) ?? 0) + 1);
  return plans.map((row) => ({ ...toPlan(row), subscriberCount: subscribers.get(row.id) ?? 0 }));
}

export const planRecord: RecordKind<MaintenancePlan> = {
  key: ['maintenance-plan'],
  async read(businessId, id) {
    const data = await plansOf(businessId).eq('id', id).maybeSingle().then(dataOf);
    return data && toPlan(data);
  },
};

export interface PlanInput {
  name: string;
  description: string;
  /** In major units, with a point before its decimals. */
  price: string;
  billingInterval: BillingInterval;
  visitIntervalMonths: number;
  visitSummary: string;
  discountPercent: number;
  /** Digits; empty without a limit. */
  discountJobLimit: string;
  termMonths: number;
  isActive: boolean;
}

const PLANS = '/api/mobile/maintenance-plans';

export const useCreateMaintenancePlan = () =>
  useWrite({
    changes: 'maintenance-plan',
    write: (plan: PlanInput) => apiPost(PLANS, plan),
    place: 'new-plan',
    once: { find: ({ name }) => findPlanIds(name.trim()), answer: () => null },
  });

async function findPlanIds(name: string): Promise<string[]> {
  return supabase.from('maintenance_plans').select('id').eq('name', name).then(idsOf);
}

export const useUpdateMaintenancePlan = (id: string) =>
  useWrite({
    changes: 'maintenance-plan',
    id,
    place: `plan:${id}`,
    write: (plan: PlanInput) => apiPatch(`${PLANS}/${pathId(id)}`, plan),
  });

export const useDeleteMaintenancePlan = (id: string) =>
  useWrite({
    changes: 'maintenance-plan',
    id,
    isEnd: true,
    write: () => apiDelete(`${PLANS}/${pathId(id)}`),
  });

/** What a plan costs, as customers read it: "£14.50 monthly". */
export function usePlanPrice() {
  const t = useT();
  const currency = useCurrency();
  return ({ priceCents, billingInterval }: Pick<MaintenancePlan, 'priceCents' | 'billingInterval'>) =>
    t(`maintenancePlans.price.${billingInterval}`, { price: formatCurrency(priceCents, currency) });
}
