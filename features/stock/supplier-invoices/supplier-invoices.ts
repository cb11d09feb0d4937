import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiPatch } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, supabase } from '@/data/backend';
import { inGroups, readAll } from '@/data/reading/read-all';
import { containing } from '@/data/reading/search-text';
import { useRecord } from '@/data/reading/use-record';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { type MessageKey, translateNow } from '@/i18n';
import { matchSupplierInvoice, type PurchaseOrderLine, type SupplierInvoiceMatch, toCents } from '@/rules';
import { type BadgeTone, usePagedQuery } from '@/ui';
import { toLines } from '../purchasing/purchase-orders';

export type SupplierInvoiceStatus = 'awaiting_payment' | 'disputed' | 'paid' | 'void';

export const SUPPLIER_INVOICE_STATUS = {
  awaiting_payment: { label: 'mobile.billList.toPay', tone: 'warning' },
  disputed: { label: 'mobile.billList.queried', tone: 'danger' },
  paid: { label: 'invoices.status.paid', tone: 'success' },
  void: { label: 'invoices.status.void', tone: 'neutral' },
} as const satisfies Record<SupplierInvoiceStatus, { label: MessageKey; tone: BadgeTone }>;

/** What a supplier wants to be paid. */
export interface SupplierInvoice {
  id: string;
  number: string;
  supplierName: string;
  issuedOn: string;
  dueOn: string | null;
  taxCents: number;
  totalCents: number;
  status: SupplierInvoiceStatus;
  lines: PurchaseOrderLine[];
  notes: string | null;
  /** How it compares with the order that it settles; null without one. */
  match: SupplierInvoiceMatch | null;
}

export type SupplierInvoiceFilter = SupplierInvoiceStatus | 'all';

/** The bills, the latest first; a search looks at their numbers and suppliers. */
export function useSupplierInvoices(status: SupplierInvoiceFilter, search = '') {
  const businessId = useSession().membership?.businessId ?? '';
  const text = search.trim();
  return usePagedQuery({
    queryKey: ['supplier-invoices', businessId, status, text],
    enabled: businessId !== '',
    build: () => ({
      async range(from: number, to: number) {
        const { data, error } = await findBills(businessId, statusesOf(status), text)
          .order('issued_on', { ascending: false })
          .order('id')
          .range(from, to);
        return { data: data && (await compared(businessId, data)), error };
      },
    }),
    map: (bills) => bills,
  });
}

const OPEN: readonly SupplierInvoiceStatus[] = ['awaiting_payment', 'disputed'];

const statusesOf = (filter: SupplierInvoiceFilter): readonly SupplierInvoiceStatus[] =>
  filter === 'all' ? ['awaiting_payment', 'disputed', 'paid', 'void'] : [filter];

/** All that is not paid yet of what the filter and the search find. */
export function useOwed(status: SupplierInvoiceFilter, search = '') {
  const businessId = useSession().membership?.businessId ?? '';
  const text = search.trim();
  const wanted = statusesOf(status).filter((each) => OPEN.includes(each));
  return useQuery({
    queryKey: ['supplier-invoices', businessId, 'owed', wanted, text],
    queryFn: async () => {
      const rows = await readAll(() => findBills(businessId, wanted, text).order('id'));
      const bills = await compared(businessId, rows);
      return {
        bills: bills.length,
        totalCents: bills.reduce((sum, bill) => sum + bill.totalCents, 0),
        unmatched: bills.filter(({ match }) => match?.hasVariance).length,
      };
    },
    enabled: businessId !== '' && wanted.length > 0,
  });
}

export const useSupplierInvoice = (id: string) =>
  useRecord({ key: ['supplier-invoice'], read: fetchBill }, id);

async function fetchBill(businessId: string, id: string): Promise<SupplierInvoice | null> {
  const data = await findBills(businessId, statusesOf('all'), '').eq('id', id).then(dataOf);
  const [bill] = await compared(businessId, data);
  return bill ?? null;
}

function findBills(businessId: string, statuses: readonly SupplierInvoiceStatus[], text: string) {
  // Joined twice: the search must not take away the name of a supplier whose bill it finds by its number.
  const bills = supabase
    .from('supplier_invoices')
    .select(
      'id, number, issued_on, due_on, tax, total, status, purchase_order_id, line_items, notes, suppliers(name), found:suppliers(id)',
    )
    .eq('business_id', businessId)
    .in('status', [...statuses]);
  if (text === '') return bills;
  return bills
    .or(containing(text, 'name'), { referencedTable: 'found' })
    .or(`${containing(text, 'number')},found.not.is.null`);
}

type BillRow = NonNullable<Awaited<ReturnType<typeof findBills>>['data']>[number];

/** The bills with how each compares with its order. */
async function compared(businessId: string, rows: readonly BillRow[]): Promise<SupplierInvoice[]> {
  const orders = await inGroups(
    rows.flatMap((row) => row.purchase_order_id ?? []),
    (ids) =>
      readAll(() =>
        supabase
          .from('purchase_orders')
          .select('id, line_items')
          .eq('business_id', businessId)
          .in('id', ids)
          .order('id'),
      ),
  );
  const ordered = new Map(orders.map((order) => [order.id, toLines(order.line_items)]));
  return rows.map((row) => {
    const lines = toLines(row.line_items);
    const orderLines = ordered.get(row.purchase_order_id ?? '');
    return {
      id: row.id,
      number: row.number,
      supplierName: row.suppliers?.name ?? translateNow('products.supplier'),
      issuedOn: row.issued_on,
      dueOn: row.due_on,
      taxCents: toCents(row.tax ?? 0),
      totalCents: toCents(row.total ?? 0),
      status: row.status,
      lines,
      notes: row.notes,
      match: orderLines ? matchSupplierInvoice(orderLines, lines) : null,
    };
  });
}

export const useSetSupplierInvoiceStatus = (id: string) =>
  useWrite({
    changes: 'supplier-invoice',
    id,
    write: (status: SupplierInvoiceStatus) => apiPatch(pathOf(id), { status }),
  });

export const useRemoveSupplierInvoice = (id: string) =>
  useWrite({ changes: 'supplier-invoice', id, isEnd: true, write: () => apiDelete(pathOf(id)) });

const pathOf = (id: string) => `/api/mobile/supplier-invoices/${pathId(id)}`;
