import { useQuery } from '@tanstack/react-query';
import { apiPost } from '@/data/api';
import { dataOf, supabase } from '@/data/backend';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { useWrite } from '@/data/sending/use-write';

export interface RouteOrder {
  jobOrder: string[];
  /** The jobs that the service could not find on the map. */
  unroutedJobIds: string[];
  computedAt: string | null;
}

export interface RouteAnswer {
  /** Empty when there was nothing to put in order. */
  jobOrder: string[];
  /** The month's route lookups are spent, or no route could be worked out: the day is as it was. */
  problem?: 'no_allowance' | 'unreachable';
}

/** The member's driving order of a day of the business; null when none has been worked out. */
export function useRouteOrder(date: string | undefined) {
  const memberId = useMyTeamMemberId();
  return useQuery({
    queryKey: ['route-order', memberId, date],
    queryFn: () => fetchRouteOrder(memberId ?? '', date ?? ''),
    enabled: Boolean(memberId && date),
  });
}

async function fetchRouteOrder(memberId: string, date: string): Promise<RouteOrder | null> {
  const data = await supabase
    .from('route_optimizations')
    .select('job_order, unrouted_job_ids, computed_at')
    .match({ team_member_id: memberId, route_date: date })
    .maybeSingle()
    .then(dataOf);
  return (
    data && {
      jobOrder: data.job_order ?? [],
      unroutedJobIds: data.unrouted_job_ids ?? [],
      computedAt: data.computed_at,
    }
  );
}

/** Has the service work out a day's order. Each time may cost the business money, so a lost answer is looked for. */
export function useOptimiseRoute() {
  const memberId = useMyTeamMemberId() ?? '';
  return useWrite<string, RouteAnswer>({
    changes: 'driving-order',
    write: (date) => apiPost<RouteAnswer>('/api/mobile/schedule/route', { date }),
    place: 'driving-order',
    once: {
      // What is left of another day doesn't hold this one up.
      inSeries: true,
      find: async (date) => [(await fetchRouteOrder(memberId, date))?.computedAt ?? ''],
      answer: async (_ids, date) => ({ jobOrder: (await fetchRouteOrder(memberId, date))?.jobOrder ?? [] }),
    },
  });
}
