import { useQuery } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import { inGroups, readAll } from '@/data/reading/read-all';
import { containing } from '@/data/reading/search-text';
import { useSession } from '@/data/session';
import { type MessageKey, translateNow } from '@/i18n';
import { MINUTE_MS } from '@/rules';
import { usePagedQuery } from '@/ui';

/** What a customer has said about the business. */
export interface ReviewItem {
  id: string;
  /** 1 to 5. */
  rating: number;
  comment: string | null;
  customerId: string;
  customerName: string;
  at: string;
}

interface ReviewSummary {
  count: number;
  /** Null while there are none. */
  average: number | null;
}

interface Option {
  value: string;
  label: MessageKey;
}

export const REVIEW_BANDS = [
  { value: 'all', label: 'mobile.reviews.bandAll' },
  { value: 'good', label: 'mobile.reviews.bandGood' },
  { value: 'middling', label: 'mobile.reviews.bandMiddling' },
  { value: 'poor', label: 'mobile.reviews.bandPoor' },
] as const satisfies readonly Option[];

export const REVIEW_SORTS = [
  { value: 'newest', label: 'mobile.reviews.sortNewest' },
  { value: 'oldest', label: 'mobile.reviews.sortOldest' },
  { value: 'highest', label: 'mobile.reviews.sortHighest' },
  { value: 'lowest', label: 'mobile.reviews.sortLowest' },
] as const satisfies readonly Option[];

interface ReviewFilters {
  search: string;
  band: string;
  sort: string;
}

export function useReviewSummary() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['review-summary', businessId],
    queryFn: () => fetchSummary(businessId ?? ''),
    enabled: Boolean(businessId),
    staleTime: 5 * MINUTE_MS,
  });
}

async function fetchSummary(businessId: string): Promise<ReviewSummary> {
  const reviews = await readAll(() =>
    supabase.from('reviews').select('rating').eq('business_id', businessId).order('id'),
  );
  const stars = reviews.reduce((total, { rating }) => total + rating, 0);
  return { count: reviews.length, average: reviews.length > 0 ? stars / reviews.length : null };
}

const PAGE = 20;

export function useReviews({ search: typed, band, sort }: ReviewFilters) {
  const businessId = useSession().membership?.businessId;
  const search = typed.trim();
  return usePagedQuery({
    queryKey: ['reviews', businessId, search, band, sort],
    enabled: Boolean(businessId),
    pageSize: PAGE,
    build: () => ({
      async range(from, to) {
        const { data, error } = await findReviews(businessId ?? '', { search, band, sort }).range(from, to);
        return { data: data && (await withCustomers(businessId ?? '', data)), error };
      },
    }),
    map: (reviews: ReviewItem[]) => reviews,
  });
}

function findReviews(businessId: string, { search, band, sort }: ReviewFilters) {
  let reviews = supabase
    .from('reviews')
    .select('id, rating, comment, customer_id, created_at')
    .eq('business_id', businessId);
  if (band === 'good') reviews = reviews.gte('rating', 4);
  if (band === 'middling') reviews = reviews.eq('rating', 3);
  if (band === 'poor') reviews = reviews.lte('rating', 2);
  if (search !== '') reviews = reviews.or(containing(search, 'comment'));
  if (sort === 'highest' || sort === 'lowest') {
    reviews = reviews.order('rating', { ascending: sort === 'lowest' });
  }
  return reviews.order('created_at', { ascending: sort === 'oldest' }).order('id');
}

interface ReviewRow {
  id: string;
  rating: number;
  comment: string | null;
  customer_id: string;
  created_at: string;
}

async function withCustomers(businessId: string, reviews: ReviewRow[]): Promise<ReviewItem[]> {
  const customers = await inGroups(
    reviews.map((review) => review.customer_id),
    async (ids) =>
      supabase
        .from('customers')
        .select('id, full_name')
        .eq('business_id', businessId)
        .in('id', ids)
        .then(dataOf),
  );
  const names = new Map(customers.map(({ id, full_name }) => [id, full_name]));
  return reviews.map(({ id, rating, comment, customer_id, created_at }) => ({
    id,
    rating,
    comment,
    customerId: customer_id,
    customerName: names.get(customer_id) ?? translateNow('activity.entry.aCustomer'),
    at: created_at,
  }));
}
