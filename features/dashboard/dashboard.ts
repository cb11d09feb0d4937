import { useQuery, useQueryClient } from '@tanstack/react-query';
import { apiGet, apiPut } from '@/data/api';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import type { DashboardData, DashboardWidget } from '@/rules/schemas/dashboard-payload';

const PATH = '/api/mobile/dashboard';

/** What the member has chosen to see, as the service puts it together for their role. */
export function useDashboard() {
  const client = useQueryClient();
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['dashboard', businessId],
    queryFn: async () => {
      const dashboard = await apiGet<DashboardData>(PATH);
      client.setQueryData(clockPlaceKey(businessId), clockPlaceOn(dashboard));
      return dashboard;
    },
    enabled: Boolean(businessId),
  });
}

type ClockPlace = 'first' | 'further down' | 'nowhere';

const clockPlaceKey = (businessId: string | undefined) => ['dashboard-clock', businessId] as const;

function clockPlaceOn({ widgets }: DashboardData): ClockPlace {
  const place = widgets.findIndex(({ payload }) => payload.kind === 'clock');
  return place === -1 ? 'nowhere' : place === 0 ? 'first' : 'further down';
}

/** Where the clock stands on the dashboard, or stood when it was last read; undefined when it never was. */
export function useClockPlace(dashboard: DashboardData | undefined): ClockPlace | undefined {
  const client = useQueryClient();
  const businessId = useSession().membership?.businessId;
  return dashboard ? clockPlaceOn(dashboard) : client.getQueryData(clockPlaceKey(businessId));
}

type PlacedWidget = Pick<DashboardWidget, 'id' | 'type'>;

/** Keeps these widgets, in this order. */
export const useSaveDashboardLayout = () =>
  useWrite({
    changes: 'dashboard',
    write: (widgets: PlacedWidget[]) => apiPut(PATH, { widgets }),
  });
