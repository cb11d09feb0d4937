import { useQuery } from '@tanstack/react-query';
import { apiGet, apiPut } from '@/data/api';
import { useSession } from '@/data/session';
import { useWrite } from '@/data/use-write';
import type { DashboardData, DashboardWidget } from '@/rules/schemas/dashboard-payload';

const PATH = '/api/mobile/dashboard';

/** What the member has chosen to see, as the service puts it together for their role. */
export function useDashboard() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['dashboard', businessId],
    queryFn: () => apiGet<DashboardData>(PATH),
    enabled: Boolean(businessId),
  });
}

type PlacedWidget = Pick<DashboardWidget, 'id' | 'type'>;

/** Keeps these widgets, in this order. */
export const useSaveDashboardLayout = () =>
  useWrite({
    changes: 'dashboard',
    write: (widgets: PlacedWidget[]) => apiPut(PATH, { widgets }),
  });
