import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiPost } from '@/data/api';
import { dataOf, supabase } from '@/data/backend';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import type { CommissionBasis } from '@/rules';
import { pathOf } from './team-members';

/** What share of their jobs' value a member is paid. */
export interface CommissionRule {
  basis: string;
  percent: number;
}

/** The rule that is in force; null without one. */
export function useCommissionRule(memberId: string) {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['commission-rule', memberId],
    queryFn: () => fetchCommissionRule(businessId ?? '', memberId),
    enabled: Boolean(businessId),
  });
}

async function fetchCommissionRule(businessId: string, memberId: string): Promise<CommissionRule | null> {
  const data = await supabase
    .from('commission_rules')
    .select('basis, percent, is_active')
    .match({ business_id: businessId, team_member_id: memberId })
    .maybeSingle()
    .then(dataOf);
  return data?.is_active ? { basis: data.basis, percent: data.percent } : null;
}

export const useSaveCommissionRule = (memberId: string) =>
  useWrite({
    changes: 'team-member',
    id: memberId,
    write: (rule: { percent: number; basis: CommissionBasis }) =>
      apiPost(`${pathOf(memberId)}/commission`, rule),
  });

export const useClearCommissionRule = (memberId: string) =>
  useWrite({
    changes: 'team-member',
    id: memberId,
    write: () => apiDelete(`${pathOf(memberId)}/commission`),
  });
