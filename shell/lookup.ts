import { keepPreviousData, useQuery } from '@tanstack/react-query';
import type { Href } from 'expo-router';
import { apiGet } from '@/data/api';
import type { MessageKey } from '@/i18n';

const PATHS = {
  equipment: '/asset',
  material: '/catalogue/material',
  product: '/catalogue/product',
  job: '/job',
  customer: '/customer',
  invoice: '/invoice',
  vehicle: '/vehicles',
} as const;

export interface LookupHit {
  kind: keyof typeof PATHS;
  id: string;
  title: string;
  subtitle?: string;
}

interface LookupAnswer {
  /** The one record that the text names as a whole, by its number or code. */
  exact: LookupHit | null;
  matches: LookupHit[];
}

export const KIND_LABEL_KEY: Record<LookupHit['kind'], MessageKey> = {
  equipment: 'common.lookup.kinds.equipment',
  material: 'common.lookup.kinds.material',
  product: 'common.lookup.kinds.product',
  job: 'common.lookup.kinds.job',
  customer: 'common.lookup.kinds.customer',
  invoice: 'common.lookup.kinds.invoice',
  vehicle: 'common.lookup.kinds.vehicle',
};

export const routeForHit = ({ kind, id }: LookupHit): Href & string => `${PATHS[kind]}/${id}`;

const MIN_LENGTH = 2;

export const isSearchable = (text: string): boolean => text.trim().length >= MIN_LENGTH;

const NOTHING: LookupAnswer = { exact: null, matches: [] };

/** Searches the business's records; while a new text is looked up, the last answer stays. */
export function useLookup(text: string) {
  const wanted = text.trim();
  const { data = NOTHING, ...query } = useQuery({
    queryKey: ['lookup', wanted],
    queryFn: ({ signal }) => lookUp(wanted, signal),
    enabled: isSearchable(wanted),
    gcTime: 0,
    // Without a signal it has to fail, not to wait over the answer to an earlier text.
    networkMode: 'always',
    refetchOnReconnect: true,
    placeholderData: keepPreviousData,
  });
  return { ...query, data };
}

async function lookUp(text: string, signal: AbortSignal): Promise<LookupAnswer> {
  const path = `/api/mobile/lookup?q=${encodeURIComponent(text)}`;
  const { exact, matches } = await apiGet<LookupAnswer>(path, signal);
  // A later service may find things that this version has no screen for.
  const isKnown = (hit: LookupHit | null) => hit !== null && hit.kind in PATHS;
  return { exact: isKnown(exact) ? exact : null, matches: matches.filter(isKnown) };
}
