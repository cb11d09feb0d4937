import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, supabase } from '@/data/backend';
import { touchedBy } from '@/data/reading/data-sets';
import { readRecord } from '@/data/reading/use-record';
import { useWrite } from '@/data/sending/use-write';
import {
  applySelection,
  defaultSelection,
  type LineItem,
  type LineItemTotals,
  MINUTE_MS,
  storedEstimateTotals,
  toCents,
} from '@/rules';
import { readLines } from '../lines/stored-lines';

export interface EstimatePhoto {
  id: string;
  path: string;
  /** Opens the picture for an hour; null when no link could be made. */
  url: string | null;
}

export interface EstimateDetail {
  id: string;
  status: string;
  createdAt: string;
  expiresAt: string | null;
  /** The job that was raised from it. */
  jobId: string | null;
  customer: { id: string; fullName: string; email: string | null; phone: string | null } | null;
  lineItems: LineItem[];
  /** Those that count while the customer leaves the choices as they are. */
  countedLines: LineItem[];
  /** In major units. */
  discount: number;
  /** A fraction, for lines without a rate of their own. */
  taxRate: number;
  totals: LineItemTotals;
  depositCents: number;
  /** The newest first. */
  photos: EstimatePhoto[];
}

const HALF_HOUR = 30 * MINUTE_MS;
const LINK_SECONDS = 3600;

/** Null when the business has no such estimate, or no longer. */
export function useEstimate(estimateId: string) {
  return useQuery({
    queryKey: ['estimate', estimateId],
    queryFn: () => readRecord(estimateId, fetchEstimate),
    enabled: estimateId !== '',
    staleTime: HALF_HOUR,
  });
}

async function fetchEstimate(estimateId: string): Promise<EstimateDetail | null> {
  const [row, photos] = await Promise.all([
    supabase
      .from('estimates')
      .select(
        'id, status, created_at, expires_at, job_id, line_items, discount, tax_rate, tax_treatment, deposit_amount, customers(id, full_name, email, phone)',
      )
      .eq('id', estimateId)
      .maybeSingle()
      .then(dataOf),
    supabase
      .from('estimate_photos')
      .select('id, storage_path')
      .eq('estimate_id', estimateId)
      .order('created_at', { ascending: false })
      .order('id')
      .then(dataOf),
  ]);
  if (!row) return null;
  const lineItems = readLines(row.line_items);
  return {
    id: row.id,
    status: row.status,
    createdAt: row.created_at,
    expiresAt: row.expires_at,
    jobId: row.job_id,
    customer: row.customers && {
      id: row.customers.id,
      fullName: row.customers.full_name ?? '',
      email: row.customers.email,
      phone: row.customers.phone,
    },
    lineItems,
    countedLines: applySelection(lineItems, defaultSelection(lineItems)),
    discount: Number(row.discount ?? 0),
    taxRate: Number(row.tax_rate ?? 0),
    totals: storedEstimateTotals({ ...row, line_items: lineItems }),
    depositCents: toCents(Number(row.deposit_amount ?? 0)),
    photos: await withLinks(photos),
  };
}

/** A photo that can't be opened is no reason to keep the figures back. */
async function withLinks(photos: { id: string; storage_path: string }[]): Promise<EstimatePhoto[]> {
  if (photos.length === 0) return [];
  const paths = photos.map(({ storage_path }) => storage_path);
  const { data } = await supabase.storage.from('estimate-photos').createSignedUrls(paths, LINK_SECONDS);
  const links = new Map(data?.map(({ path, signedUrl }) => [path, signedUrl]));
  return photos.map(({ id, storage_path: path }) => ({ id, path, url: links.get(path) || null }));
}

const pathOf = (estimateId: string) => `/api/mobile/estimates/${pathId(estimateId)}`;

export const useSendEstimate = (id: string) =>
  useWrite({ write: () => apiPost(`${pathOf(id)}/send`, {}), changes: 'estimate', id });

export type EstimateAnswer = 'approved' | 'declined';

export const useSetEstimateStatus = (id: string) =>
  useWrite({
    write: (status: EstimateAnswer) => apiPost(`${pathOf(id)}/status`, { status }),
    changes: 'estimate-answer',
    id,
  });

interface Converted {
  jobId?: string;
  invoiceId?: string;
}

/** The service makes each of them once, however often it is asked. */
export const useConvertEstimate = (id: string) =>
  useWrite({
    write: (target: 'job' | 'invoice') => apiPost<Converted>(`${pathOf(id)}/convert`, { target }),
    changes: 'estimate-converted',
    id,
  });

export const useDeleteEstimatePhoto = (id: string) =>
  useWrite({
    write: (photoId: string) => apiDelete(`${pathOf(id)}/photos/${pathId(photoId)}`),
    changes: 'estimate',
    id,
  });

export const useDeleteEstimate = (id: string) =>
  useWrite({ write: () => apiDelete(pathOf(id)), changes: 'estimate', id, isEnd: true });

/** Where a photo of the estimate goes up, for `useFileSending`. */
export const estimatePhotoUpload = (id: string) => ({
  place: `estimate-photos:${id}` as const,
  path: `${pathOf(id)}/photos`,
  part: 'photo',
  refresh: touchedBy('estimate', id),
  makes: () => ({ table: 'estimate_photos' as const, match: { estimate_id: id } }),
});
