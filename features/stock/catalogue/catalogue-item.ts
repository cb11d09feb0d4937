import { apiDelete, apiPatch, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, idsOf, supabase } from '@/data/backend';
import { type RecordKind, useRecord } from '@/data/reading/use-record';
import { useWrite } from '@/data/sending/use-write';
import type { CatalogueKind, StockedKind } from './kinds';

const TABLES = {
  material: 'materials',
  product: 'products',
  service: 'services',
  supplier: 'suppliers',
} as const;

/** A row of the kind's table with all its columns. */
export type CatalogueRecord = { id: string } & Record<string, string | number | boolean | null>;

export const catalogueRecord = (kind: CatalogueKind): RecordKind<CatalogueRecord> => ({
  key: ['catalogue-item', kind],
  read: async (businessId, id) =>
    supabase
      .from(TABLES[kind])
      .select('*')
      .eq('id', id)
      .eq('business_id', businessId)
      .maybeSingle()
      .then(dataOf),
});

export const useCatalogueItem = (kind: CatalogueKind, id: string) => useRecord(catalogueRecord(kind), id);

/** A form as the service takes it: numbers travel as texts, and an empty text clears. */
export type CatalogueItemBody = { name: string } & Record<string, string | boolean>;

export const useCreateCatalogueItem = (kind: CatalogueKind) =>
  useWrite({
    changes: 'catalogue-item',
    write: (item: CatalogueItemBody) => apiPost(pathOf(kind), item),
    place: `new-${kind}`,
    once: { find: ({ name }) => findIds(kind, name.trim()), answer: () => null },
  });

async function findIds(kind: CatalogueKind, name: string): Promise<string[]> {
  return supabase.from(TABLES[kind]).select('id').eq('name', name).then(idsOf);
}

export const useUpdateCatalogueItem = (kind: CatalogueKind, id: string) =>
  useWrite({
    changes: 'catalogue-item',
    place: `${kind}:${id}`,
    write: (item: CatalogueItemBody) => apiPatch(pathOf(kind, id), item),
  });

/** Puts so many into the stock, or takes them out when the number is negative. */
export const useAdjustStock = (kind: StockedKind, id: string) =>
  useWrite({
    changes: 'stock',
    place: `${kind}-stock:${id}`,
    write: (stockDelta: number) =>
      apiPatch<{ quantityOnHand: number | null }>(pathOf(kind, id), { stockDelta }),
  });

/** Retires a record, or brings it back: what has used it keeps it. */
export const useSetCatalogueItemActive = (kind: CatalogueKind, id: string) =>
  useWrite({
    changes: 'catalogue-item',
    write: (active: boolean) => apiDelete(pathOf(kind, id), { active }),
  });

const pathOf = (kind: CatalogueKind, id?: string) =>
  `/api/mobile/catalogue/${kind}${id === undefined ? '' : `/${pathId(id)}`}`;
