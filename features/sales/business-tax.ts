/*
 * Loads whether the business is registered for tax and which rates it has, and caches both as one
 * answer under the business's id. The hook starts the query once the session's membership gives an
 * id; the fetch joins rows of two tables into a BusinessTax.
 */
import { useQuery } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import { useSession } from '@/data/session';
import { MINUTE_MS } from '@/rules';

export interface TaxRate {
  id: string;
  name: string;
  /** A fraction. */
  rate: number;
  isDefault: boolean;
}

export interface BusinessTax {
  /** Only a business that is registered for tax may charge it. */
  registered: boolean;
  /** In the business's own order. */
  rates: TaxRate[];
}

export function useBusinessTax() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['business-tax', businessId],
    // The empty string is there for the type: without an id, enabled keeps the query from starting
    // by itself.
    queryFn: () => fetchBusinessTax(businessId ?? ''),
    enabled: Boolean(businessId),
    staleTime: 10 * MINUTE_MS,
  });
}

async function fetchBusinessTax(businessId: string): Promise<BusinessTax> {
  // Both reads run at once, and if either rejects there is no half answer. Name and id settle ties
  // in sort_order, so that the rates keep their places from one read to the next.
  const [business, rates] = await Promise.all([
    supabase.from('businesses').select('vat_registered').eq('id', businessId).maybeSingle().then(dataOf),
    supabase
      .from('business_tax_rates')
      .select('id, name, rate, is_default')
      .eq('business_id', businessId)
      .eq('archived', false)
      .order('sort_order')
      .order('name')
      .order('id')
      .then(dataOf),
  ]);
  // A business without a row counts as not registered. Number also takes a rate that comes as
  // text: "0.2" becomes 0.2.
  return {
    registered: business?.vat_registered ?? false,
    rates: rates.map(({ id, name, rate, is_default }) => ({
      id,
      name,
      rate: Number(rate),
      isDefault: is_default ?? false,
    })),
  };
}
