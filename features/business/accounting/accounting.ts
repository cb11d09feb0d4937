import { useQuery } from '@tanstack/react-query';
import { apiGet } from '@/data/api';
import { keyedError } from '@/data/keyed-error';
import { useSession } from '@/data/session';
import { type DayPeriod, MINUTE_MS } from '@/rules';

/** The business's books over some days, as the service works them out. Amounts are whole cents. */
export interface AccountingOverview {
  payNeverConfigured: boolean;
  revenue: {
    invoiceCount: number;
    netCents: number;
    taxCents: number;
    paidCents: number;
    outstandingCents: number;
    reverseChargedCents: number;
  };
  costs: {
    totalCostCents: number;
    expenseCount: number;
    expensesNetCents: number;
    supplierInvoiceCount: number;
    supplierNetCents: number;
    jobExpensesCents: number;
    expensesReclaimableTaxCents: number;
    supplierTaxCents: number;
  };
  vat: {
    registered: boolean;
    chargingWhileUnregistered: boolean;
    outputCents: number;
    inputCents: number;
    /** Never negative: `direction` says who owes it. */
    netCents: number;
    /** "payable" or "reclaimable"; with anything else nothing is due. */
    direction: string;
  };
  labour: {
    lines: { teamMemberId: string; name: string; hours: number; costCents: number; missingRate: boolean }[];
    hasMissingRates: boolean;
    totalHours: number;
    hourlyCostCents: number;
    salaryCostCents: number;
    totalCostCents: number;
  };
  profit: {
    revenueNetCents: number;
    costsCents: number;
    /** Negative for a loss. */
    profitCents: number;
    marginPercent: number;
  };
}

export function useAccounting({ from, to }: DayPeriod) {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['accounting', businessId, from, to],
    queryFn: () => fetchOverview({ from, to }),
    enabled: Boolean(businessId),
    staleTime: MINUTE_MS,
  });
}

async function fetchOverview({ from, to }: DayPeriod): Promise<AccountingOverview> {
  const answer = await apiGet<{ overview?: AccountingOverview } | null>(
    `/api/mobile/accounting?from=${from}&to=${to}`,
  );
  if (!answer?.overview) throw keyedError('mobile.errors.somethingWentWrong', 'The answer has no figures');
  return answer.overview;
}
