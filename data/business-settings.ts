import { useQuery } from '@tanstack/react-query';
import { HOUR_MS, isValidTimeZone } from '@/rules';
import { dataOf, supabase } from './backend';
import { readPart } from './reading/read-problem';
import { useSession } from './session';

interface BusinessSettings {
  /** ISO 4217. */
  currency: string;
  /** The IANA name. */
  timezone: string;
}

const UNKNOWN: BusinessSettings = { currency: 'USD', timezone: 'UTC' };

function useBusinessSettings() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['business-settings', businessId],
    queryFn: () => fetchBusinessSettings(businessId ?? ''),
    enabled: Boolean(businessId),
    staleTime: HOUR_MS,
  });
}

async function fetchBusinessSettings(businessId: string): Promise<BusinessSettings> {
  const data = await supabase
    .from('businesses')
    .select('currency, timezone')
    .eq('id', businessId)
    .maybeSingle()
    .then(dataOf);
  return {
    currency: data?.currency ?? UNKNOWN.currency,
    timezone: data?.timezone ?? UNKNOWN.timezone,
  };
}

/** The currency of every amount in the business; "USD" until it is known. */
export const useCurrency = (): string => (useBusinessSettings().data ?? UNKNOWN).currency;

/** The zone of the business's clocks; "UTC" until it is known. */
export const useBusinessTimezone = (): string => (useBusinessSettings().data ?? UNKNOWN).timezone;

/**
 * The zone of the business's clocks as a read, for a form that waits for it: hours shown in another zone would be
 * saved as others.
 */
export function useBusinessClock() {
  return readPart(useBusinessSettings(), ({ timezone }) =>
    isValidTimeZone(timezone) ? timezone : UNKNOWN.timezone,
  );
}
