import { useQuery, useQueryClient } from '@tanstack/react-query';
import { apiGet } from '@/data/api';
import { pathId } from '@/data/api-path';
import { translateNow } from '@/i18n';
import { roundHalfUp } from '@/rules';
import { formatNumber } from '@/ui';

export interface NearestTechnician {
  teamMemberId: string;
  name: string;
  /** Null when the service gave no driving time. */
  driveMinutes: number | null;
  straightLineMeters: number;
}

interface NearestTechnicians {
  /** The nearest first. */
  technicians: NearestTechnician[];
  /** The business's route lookups of this month are spent: the order is that of the straight lines. */
  limitReached: boolean;
}

/**
 * Who could be at the job soonest. Each answer may cost the business money: only `ask` fetches one, and only when
 * no job has changed since the last.
 */
export function useNearestTechnicians(jobId: string) {
  const client = useQueryClient();
  const queryKey = ['nearest', jobId] as const;
  const read = useQuery({
    queryKey,
    queryFn: () => apiGet<NearestTechnicians>(`/api/mobile/jobs/${pathId(jobId)}/nearest`),
    enabled: false,
    retry: false,
    // One that waited for a signal would be asked when nobody looks any more.
    networkMode: 'always',
  });
  const ask = () => {
    const isCurrent = read.isSuccess && !client.getQueryState(queryKey)?.isInvalidated;
    if (!isCurrent) void read.refetch({ cancelRefetch: false });
  };
  return { ...read, ask };
}

export function describeDistance({ driveMinutes, straightLineMeters }: NearestTechnician): string {
  if (driveMinutes !== null) {
    return translateNow('mobile.nearest.minutesAway', { count: roundHalfUp(driveMinutes) });
  }
  return straightLineMeters < 1000
    ? translateNow('mobile.nearest.metresCrowFlies', { count: roundHalfUp(straightLineMeters) })
    : translateNow('mobile.nearest.kilometresCrowFlies', {
        count: formatNumber(straightLineMeters / 1000, 1),
      });
}
