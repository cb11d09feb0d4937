import { useQuery } from '@tanstack/react-query';
import { HOUR_MS } from '@/rules';
import { dataOf, supabase } from './backend';
import { useSession } from './session';

/**
 * The signed-in user's id in the business's team, null when the team doesn't list them. Until the service
 * answers, it is the one they were signed in with, so that a lost signal doesn't read as an empty day.
 */
export function useMyTeamMemberId(): string | null | undefined {
  const { session, membership } = useSession();
  const userId = session?.user.id;
  const businessId = membership?.businessId;
  const { data: id = membership?.teamMemberId } = useQuery({
    queryKey: ['my-team-member', userId, businessId],
    queryFn: () => findTeamMemberId(userId ?? '', businessId ?? ''),
    enabled: Boolean(userId && businessId),
    // It stays the same, and nearly every page asks for it.
    staleTime: ({ state }) => (state.data ? HOUR_MS : 0),
    refetchOnMount: true,
  });
  return id;
}

async function findTeamMemberId(userId: string, businessId: string): Promise<string | null> {
  const data = await supabase
    .from('team_members')
    .select('id')
    .eq('user_id', userId)
    .eq('business_id', businessId)
    .maybeSingle()
    .then(dataOf);
  return data?.id ?? null;
}
