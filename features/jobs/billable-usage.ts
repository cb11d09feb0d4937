import { useQuery } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { readAll } from '@/data/read-all';
import { useSession } from '@/data/session';
import { translateNow } from '@/i18n';

/** Something used on a job, as a line of its invoice. */
export interface JobBillableLine {
  kind: 'material' | 'product' | 'service' | 'adhoc';
  /** The row's, in the table of its kind. */
  id: string;
  description: string;
  quantity: number;
  /** In major units. */
  unitPrice: number;
}

/** All that was used on the job: materials, products, services, then one-off items. */
export function useJobBillableUsage(jobId: string) {
  const { language } = useSession();
  return useQuery({
    queryKey: ['job-billable-usage', jobId, language],
    queryFn: () => fetchBillableUsage(jobId),
    enabled: jobId !== '',
  });
}

async function fetchBillableUsage(jobId: string): Promise<JobBillableLine[]> {
  const [materials, products, services, items] = await Promise.all([
    readAll(() =>
      supabase
        .from('job_materials_used')
        .select('id, quantity, unit_cost_at_use, materials(name)')
        .eq('job_id', jobId)
        .order('id'),
    ),
    readAll(() =>
      supabase
        .from('job_products_used')
        .select('id, quantity, unit_price_at_use, products(name)')
        .eq('job_id', jobId)
        .order('id'),
    ),
    readAll(() =>
      supabase
        .from('job_services_used')
        .select('id, quantity, unit_price_at_use, services(name)')
        .eq('job_id', jobId)
        .order('id'),
    ),
    readAll(() =>
      supabase
        .from('job_adhoc_items')
        .select('id, description, quantity, unit_price')
        .eq('job_id', jobId)
        .order('id'),
    ),
  ]);
  return [
    ...materials.map(({ id, quantity, unit_cost_at_use: unitPrice, materials: item }) => ({
      kind: 'material' as const,
      id,
      description: item?.name ?? translateNow('priceBook.type.material'),
      quantity,
      unitPrice,
    })),
    ...products.map(({ id, quantity, unit_price_at_use: unitPrice, products: item }) => ({
      kind: 'product' as const,
      id,
      description: item?.name ?? translateNow('priceBook.type.product'),
      quantity,
      unitPrice,
    })),
    ...services.map(({ id, quantity, unit_price_at_use: unitPrice, services: item }) => ({
      kind: 'service' as const,
      id,
      description: item?.name ?? translateNow('priceBook.type.service'),
      quantity,
      unitPrice,
    })),
    ...items.map(({ id, description, quantity, unit_price: unitPrice }) => ({
      kind: 'adhoc' as const,
      id,
      description,
      quantity,
      unitPrice,
    })),
  ];
}
