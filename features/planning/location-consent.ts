import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { apiGet, apiPost } from '@/data/api';
import { useSession } from '@/data/session';
import { device } from '@/platform/device';
import { MINUTE_MS } from '@/rules';

/** What decides whether the member's phone may tell where they are. */
export interface LocationConsent {
  /** They have agreed at some time. */
  granted: boolean;
  /** They have agreed to what is collected now. */
  upToDate: boolean;
  shareLocationEnabled: boolean;
  onTimeOff: boolean;
}

const PATH = '/api/mobile/location/consent';
const HALF_HOUR = 30 * MINUTE_MS;

export function useLocationConsent({ enabled = true } = {}) {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['location-consent', businessId],
    queryFn: () => apiGet<LocationConsent>(PATH),
    enabled: enabled && Boolean(businessId),
    staleTime: HALF_HOUR,
    // Leave may have begun or ended while the phone was away.
    refetchOnWindowFocus: 'always',
  });
}

/** Records whether the member agrees that their phone tells where they are, also while the app is closed. */
export function useSetLocationConsent() {
  const client = useQueryClient();
  const queryKey = ['location-consent'] as const;
  return useMutation({
    mutationFn: (granted: boolean) =>
      apiPost<LocationConsent>(PATH, { granted, appVersion: device.appVersion }),
    onSuccess: async (consent) => {
      // A read that began before would bring the old answer back.
      await client.cancelQueries({ queryKey });
      client.setQueriesData({ queryKey }, consent);
    },
    // It may have been recorded all the same.
    onError: () => client.invalidateQueries({ queryKey }),
  });
}
