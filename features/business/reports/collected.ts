import { useQuery } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { readAll } from '@/data/reading/read-all';
import { useSession } from '@/data/session';
import { addMonths, ledgerCashTotal, startOfMonth, startOfZonedDay, toCents, toMs } from '@/rules';

export interface Collected {
  thisMonthCents: number;
  lastMonthCents: number;
}

/** The money that came in and was kept, by the day of its payment, whenever it was invoiced. */
export function useCollected(today: string, zone: string) {
  const businessId = useSession().membership?.businessId;
  const thisMonth = startOfZonedDay(startOfMonth(today), zone);
  const lastMonth = startOfZonedDay(addMonths(today, -1), zone);
  return useQuery({
    queryKey: ['money-all', businessId, 'collected', thisMonth],
    queryFn: () => fetchCollected(businessId ?? '', lastMonth, thisMonth),
    enabled: Boolean(businessId),
  });
}

async function fetchCollected(businessId: string, lastMonth: string, thisMonth: string): Promise<Collected> {
  const payments = await readAll(() =>
    supabase
      .from('invoice_payments')
      .select('kind, amount, paid_at, invoices!inner(business_id)')
      .eq('invoices.business_id', businessId)
      .gte('paid_at', lastMonth)
      .order('id'),
  );
  const isNew = ({ paid_at }: { paid_at: string }) => toMs(paid_at) >= toMs(thisMonth);
  return {
    thisMonthCents: toCents(ledgerCashTotal(payments.filter(isNew))),
    lastMonthCents: toCents(ledgerCashTotal(payments.filter((payment) => !isNew(payment)))),
  };
}
