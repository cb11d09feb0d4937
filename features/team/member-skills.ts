import { useQuery } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import { useSession } from '@/data/session';

/** A service that the member can perform. */
interface MemberSkill {
  serviceId: string;
  name: string;
  category: string | null;
}

export function useMemberSkills(memberId: string) {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['team-member-skills', memberId],
    queryFn: () => fetchMemberSkills(businessId ?? '', memberId),
    enabled: Boolean(businessId),
  });
}

async function fetchMemberSkills(businessId: string, memberId: string): Promise<MemberSkill[]> {
  const data = await supabase
    .from('service_capabilities')
    .select('service_id, services(name, category, is_active)')
    .match({ business_id: businessId, team_member_id: memberId })
    .then(dataOf);
  return data.flatMap(({ service_id, services }) =>
    services?.is_active ? { serviceId: service_id, name: services.name, category: services.category } : [],
  );
}
