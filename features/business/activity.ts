import { useInfiniteQuery } from '@tanstack/react-query';
import type { Href } from 'expo-router';
import { apiGet } from '@/data/api';
import { useSession } from '@/data/session';
import { type ActivityEntry, isValidTimeZone, MINUTE_MS, zonedDateOf } from '@/rules';

/** What has happened to a record of the business. */
export interface FeedEntry extends Omit<ActivityEntry, 'kind'> {
  /** A newer service may know other kinds than the app. */
  kind: string;
  linkId: string;
}

interface ActivityPage {
  entries: FeedEntry[];
  timezone?: string;
  /** What the member may see at all. */
  availableKinds: string[];
  nextCursor?: string | null;
}

/** What has happened in the business, the newest first; of one kind, or of all of them. */
export function useActivity(kind: string | null) {
  const businessId = useSession().membership?.businessId;
  const feed = useInfiniteQuery({
    queryKey: ['activity', businessId, kind],
    queryFn: ({ pageParam, signal }) => fetchPage(kind, pageParam, signal),
    initialPageParam: null as string | null,
    getNextPageParam: (page) => page.nextCursor,
    enabled: Boolean(businessId),
    staleTime: MINUTE_MS,
  });
  const { data, hasNextPage, isFetching, fetchNextPage } = feed;
  const first = data?.pages[0];
  const timezone = isValidTimeZone(first?.timezone) ? first.timezone : 'UTC';
  return {
    ...feed,
    timezone,
    kinds: first?.availableKinds,
    items: withDays(data?.pages.flatMap((page) => page.entries) ?? [], timezone),
    exhausted: !hasNextPage,
    loadMore: () => {
      if (hasNextPage && !isFetching) void fetchNextPage();
    },
  };
}

function fetchPage(kind: string | null, before: string | null, signal: AbortSignal): Promise<ActivityPage> {
  const query = new URLSearchParams();
  if (kind !== null) query.set('kind', kind);
  if (before !== null) query.set('before', before);
  const asked = query.toString();
  return apiGet(`/api/mobile/activity${asked && `?${asked}`}`, signal);
}

export interface FeedRow {
  id: string;
  entry: FeedEntry;
  /** The day that begins with this row. */
  day: string | null;
}

function withDays(entries: readonly FeedEntry[], timezone: string): FeedRow[] {
  let last = '';
  return entries.map((entry) => {
    const day = zonedDateOf(entry.at, timezone);
    const begins = day !== last;
    last = day;
    return { id: `${entry.kind} ${entry.id}`, entry, day: begins ? day : null };
  });
}

const RECORDS: Partial<Record<string, '/job' | '/estimate' | '/invoice' | '/customer'>> = {
  job_created: '/job',
  job_arrived: '/job',
  estimate_sent: '/estimate',
  estimate_approved: '/estimate',
  invoice_raised: '/invoice',
  payment_received: '/invoice',
  customer_added: '/customer',
  plan_started: '/customer',
};

/** The page that an entry opens; null for a kind that the app doesn't know. */
export function activityRoute({ kind, linkId }: Pick<FeedEntry, 'kind' | 'linkId'>): Href | null {
  if (kind === 'review_received') return '/reviews';
  const record = RECORDS[kind];
  return record ? `${record}/${linkId}` : null;
}
