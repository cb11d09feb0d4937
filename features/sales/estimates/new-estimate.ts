import { apiPost } from '@/data/api';
import { supabase } from '@/data/backend';
import { useWrite } from '@/data/use-write';
import { anHourAgo, idsOfSame, type NewDocument, type SavedDocument } from '../lines/new-document';

export interface NewEstimate extends NewDocument {
  /** What the customer is to pay in advance. */
  depositPercent?: number;
}

interface CreateEstimate {
  draft?: string;
  /** The app ended while this estimate was being sent. */
  mayBeDone?: boolean;
}

export const useCreateEstimate = ({ draft, mayBeDone }: CreateEstimate = {}) =>
  useWrite<NewEstimate, SavedDocument>({
    write: async (estimate) => (await apiPost<SavedDocument | null>('/api/mobile/estimates', estimate)) ?? {},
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
          .gte('created_at', anHourAgo());
        if (error) throw error;
        return idsOfSame(data, lineItems);
      },
      async answer(ids, { send }) {
        const { data, error } = await supabase.from('estimates').select('status').in('id', ids);
        if (error) throw error;
        return send && data.every(({ status }) => status === 'draft') ? { sendError: '' } : {};
      },
    },
  });
