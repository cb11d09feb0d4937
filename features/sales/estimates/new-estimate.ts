import { apiPost } from '@/data/api';
import { supabase } from '@/data/backend';
import { useWrite } from '@/data/use-write';
import type { LineItem } from '@/rules';
import { hasSameLines } from '../lines/stored-lines';
import type { TaxTreatment } from '../lines/tax-treatment';

export interface EstimateInput {
  customerId: string;
  lineItems: LineItem[];
  /** In major units. */
  discount: number;
  taxRatePercent: number;
  taxTreatment: TaxTreatment;
  depositPercent?: number;
  send: boolean;
}

interface Saved {
  /** Why the estimate was saved but did not go out; may be empty. */
  sendError?: string;
}

const HOUR = 60 * 60 * 1000;

interface CreateEstimate {
  draft?: string;
  /** The app ended while this estimate was being sent. */
  mayBeDone?: boolean;
}

export const useCreateEstimate = ({ draft, mayBeDone }: CreateEstimate = {}) =>
  useWrite<EstimateInput, Saved>({
    write: async (estimate) => (await apiPost<Saved | null>('/api/mobile/estimates', estimate)) ?? {},
    changes: 'estimate',
    once: {
      draft,
      mayBeDone,
      content: ({ send: _, ...estimate }) => estimate,
      async find({ customerId, lineItems }) {
        const { data, error } = await supabase
          .from('estimates')
          .select('id, line_items')
          .eq('customer_id', customerId)
          .gte('created_at', new Date(Date.now() - HOUR).toISOString());
        if (error) throw error;
        return data.filter((row) => hasSameLines(row.line_items, lineItems)).map(({ id }) => id);
      },
      async answer(ids, { send }) {
        const { data, error } = await supabase.from('estimates').select('status').in('id', ids);
        if (error) throw error;
        return send && data.every(({ status }) => status === 'draft') ? { sendError: '' } : {};
      },
    },
  });
