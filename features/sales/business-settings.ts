import { useQuery } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { useSession } from '@/data/session';

interface BusinessSettings {
  /** ISO 4217. */
  currency: string;
  /** The IANA name. */
  timezone: string;
}

const HOUR = 60 * 60 * 1000;
const UNKNOWN: BusinessSettings = { currency: 'USD', timezone: 'UTC' };

function useBusinessSettings(): BusinessSettings {
  const businessId = useSession().membership?.businessId;
  const { data } = useQuery({
    queryKey: ['business-settings', businessId],
    queryFn: () => fetchBusinessSettings(businessId ?? ''),
    enabled: Boolean(businessId),
    staleTime: HOUR,
  });
  return data ?? UNKNOWN;
}

async function fetchBusinessSettings(businessId: string): Promise<BusinessSettings> {
  const { data, error } = await supabase
    .from('businesses')
    .select('currency, timezone')
    .eq('id', businessId)
    .maybeSingle();
  if (error) throw error;
  return {
    currency: data?.currency ?? UNKNOWN.currency,
    timezone: data?.timezone ?? UNKNOWN.timezone,
  };
}

/** The currency of every amount in the business; "USD" until it is known. */
export const useCurrency = (): string => useBusinessSettings().currency;

/** The zone of the business's clocks; "UTC" until it is known. */
export const useBusinessTimezone = (): string => useBusinessSettings().timezone;
