import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiPatch, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, idsOf, supabase } from '@/data/backend';
import { type RecordKind, useRecord } from '@/data/reading/use-record';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import type { LineItem } from '@/rules';
import { readLines } from '../lines/stored-lines';
import type { TaxTreatment } from '../lines/tax-treatment';

/** A priced set of lines with nobody's name on it. */
export interface EstimateTemplate {
  id: string;
  name: string;
  lineItems: LineItem[];
  /** In major units. */
  discount: number;
  /** A fraction, for lines without a rate of their own. */
  taxRate: number;
}

const COLUMNS = 'id, name, line_items, discount, tax_rate';

interface TemplateRow {
  id: string;
  name: string;
  line_items: unknown;
  discount: number | null;
  tax_rate: number | null;
}

const toTemplate = ({ id, name, line_items, discount, tax_rate }: TemplateRow): EstimateTemplate => ({
  id,
  name,
  lineItems: readLines(line_items),
  discount: Number(discount ?? 0),
  taxRate: Number(tax_rate ?? 0),
});

/** The first 200 by name. */
export function useEstimateTemplates() {
  const businessId = useSession().membership?.businessId ?? '';
  return useQuery({
    queryKey: ['estimate-templates', businessId],
    enabled: businessId !== '',
    async queryFn() {
      const data = await supabase
        .from('estimate_templates')
        .select(COLUMNS)
        .eq('business_id', businessId)
        .order('name')
        .order('id')
        .limit(200)
        .then(dataOf);
      return data.map(toTemplate);
    },
  });
}

export const templateRecord: RecordKind<EstimateTemplate> = {
  key: ['estimate-template'],
  async read(businessId, id) {
    const data = await supabase
      .from('estimate_templates')
      .select(COLUMNS)
      .match({ id, business_id: businessId })
      .maybeSingle()
      .then(dataOf);
    return data && toTemplate(data);
  },
};

export const useEstimateTemplate = (id: string) => useRecord(templateRecord, id);

export interface TemplateInput {
  name: string;
  lineItems: LineItem[];
  discount: number;
  taxRatePercent: number;
  /** Left out, it stays as it is stored. */
  taxTreatment?: TaxTreatment;
}

const TEMPLATES = '/api/mobile/estimate-templates';

export function useCreateEstimateTemplate() {
  const businessId = useSession().membership?.businessId ?? '';
  return useWrite<TemplateInput>({
    write: (template) => apiPost(TEMPLATES, template),
    changes: 'estimate-template',
    place: 'new-template',
    once: {
      async find({ name }) {
        return supabase
          .from('estimate_templates')
          .select('id')
          .match({ business_id: businessId, name })
          .then(idsOf);
      },
      answer: () => null,
    },
  });
}

export const useUpdateEstimateTemplate = (id: string) =>
  useWrite({
    write: (template: TemplateInput) => apiPatch(`${TEMPLATES}/${pathId(id)}`, template),
    changes: 'estimate-template',
    id,
    place: `template:${id}`,
  });

export const useDeleteEstimateTemplate = (id: string) =>
  useWrite({
    write: () => apiDelete(`${TEMPLATES}/${pathId(id)}`),
    changes: 'estimate-template',
    id,
    isEnd: true,
  });
