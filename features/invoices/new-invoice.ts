import { useQuery } from '@tanstack/react-query';
import { apiPost } from '@/data/api';
import { supabase } from '@/data/backend';
import { readAll } from '@/data/read-all';
import { useWrite } from '@/data/use-write';
import { hasSameLines } from '@/features/sales/lines/stored-lines';
import type { TaxTreatment } from '@/features/sales/lines/tax-treatment';
import type { LineItem } from '@/rules';

export interface InvoiceInput {
  customerId: string;
  lineItems: LineItem[];
  /** In major units. */
  discount: number;
  taxRatePercent: number;
  taxTreatment: TaxTreatment;
  jobId: string | null;
  send: boolean;
}

interface Created {
  id: string;
  /** Why the invoice was created but did not go out; may be empty. */
  sendError?: string;
}

const HOUR = 60 * 60 * 1000;

interface CreateInvoice {
  jobId: string | null;
  draft: string;
  /** The app ended while this invoice was being sent. */
  mayBeDone: boolean;
}

export const useCreateInvoice = ({ jobId, draft, mayBeDone }: CreateInvoice) =>
  useWrite<InvoiceInput, Created>({
    write: (invoice) => apiPost('/api/mobile/invoices', invoice),
    ...(jobId ? { changes: 'job-invoiced', id: jobId } : { changes: 'invoice' }),
    once: {
      draft,
      mayBeDone,
      content: ({ send: _, ...invoice }) => invoice,
      async find({ customerId, lineItems }) {
        const invoices = supabase
          .from('invoices')
          .select('id, line_items')
          .eq('customer_id', customerId)
          .gte('created_at', new Date(Date.now() - HOUR).toISOString());
        const { data, error } = await (jobId ? invoices.eq('job_id', jobId) : invoices.is('job_id', null));
        if (error) throw error;
        return data.filter((row) => hasSameLines(row.line_items, lineItems)).map(({ id }) => id);
      },
      async answer([id = ''], { send }) {
        const { data, error } = await supabase.from('invoices').select('status').eq('id', id).maybeSingle();
        if (error) throw error;
        return send && data?.status === 'draft' ? { id, sendError: '' } : { id };
      },
    },
  });

/** The invoices that the job has already, by number; void ones don't count. */
export const useJobInvoices = (jobId: string) =>
  useQuery({
    queryKey: ['job-invoices', jobId],
    queryFn: () =>
      readAll(() =>
        supabase
          .from('invoices')
          .select('id, number')
          .eq('job_id', jobId)
          .neq('status', 'void')
          .order('number')
          .order('id'),
      ),
    enabled: jobId !== '',
  });
