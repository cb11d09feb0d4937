import { useQuery } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { useSession } from '@/data/session';

/** What customers pay regularly for, to have their equipment looked after. */
export interface MaintenancePlan {
  id: string;
  name: string;
  priceCents: number;
  billingInterval: 'monthly' | 'quarterly' | 'yearly';
  /** It is on sale. */
  isActive: boolean;
}

/** The business's plans by name, on sale or not. */
export function useMaintenancePlans() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['maintenance-plans', businessId],
    queryFn: () => fetchMaintenancePlans(businessId ?? ''),
    enabled: Boolean(businessId),
  });
}

async function fetchMaintenancePlans(businessId: string): Promise<MaintenancePlan[]> {
  const { data, error } = await supabase
    .from('maintenance_plans')
    .select('id, name, price_cents, billing_interval, is_active')
    .eq('business_id', businessId)
    .order('name')
    .order('id');
  if (error) throw error;
  return data.map(({ id, name, price_cents, billing_interval, is_active }) => ({
    id,
    name,
    priceCents: price_cents,
    billingInterval: billing_interval,
    isActive: is_active,
  }));
}
