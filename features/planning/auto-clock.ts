import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiGet } from '@/data/api';
import { useSession } from '@/data/session';
import { MINUTE_MS } from '@/rules';

/**
 * The job at which the service expects the member now; null when there is none. Where the clock stands is part of the
 * question: a job that was expected before the member clocked off would have them followed home.
 */
export function useAutoClockTarget(clock: string | null | undefined, enabled: boolean): string | null {
  const businessId = useSession().membership?.businessId;
  const changes = useChanges(clock);
  const { data } = useQuery({
    queryKey: ['auto-clock-target', businessId, changes],
    queryFn: () => apiGet<{ jobId: string | null }>('/api/mobile/auto-clock'),
    enabled: enabled && Boolean(businessId),
    staleTime: 5 * MINUTE_MS,
    refetchInterval: 5 * MINUTE_MS,
  });
  return (enabled && data?.jobId) || null;
}

/** Counts how often the value has changed. */
function useChanges(value: unknown): number {
  const [seen, setSeen] = useState({ value, changes: 0 });
  if (seen.value === value) return seen.changes;
  const next = { value, changes: seen.changes + 1 };
  setSeen(next);
  return next.changes;
}
