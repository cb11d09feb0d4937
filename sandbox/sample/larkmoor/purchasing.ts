/*
 * Builds the purchase orders, the suppliers' bills for some of them, and the business's other
 * expenses. An order and its bill come from the same entry and share toOrderLine, so their lines
 * differ only where the supplier charged more. Dates all hang on the age of the order. Sums are
 * done in whole cents and divided by 100 only when they go into a row.
 */
import { toCents } from '@/rules';
import type { Calendar } from '../calendar';
import type { Rows, UserIds } from '../store';
import { id, inBusiness } from './business';
import { type CatalogueItem, material, type SupplierKey } from './catalogue';
import { lockUp } from './fleet';
import { emailOf } from './team';

interface Order {
  key: string;
  from: SupplierKey;
  status: 'draft' | 'ordered' | 'received' | 'cancelled';
  /**
   * Age of the order in days. Goods arrive three days after it, so a received order must be at
   * least 3 days old.
   */
  daysAgo: number;
  items: CatalogueItem[];
  notes?: string;
  /** The supplier's bill: what it changes, and how it stands. */
  bill?: { status: 'awaiting_payment' | 'disputed' | 'paid' | 'void'; dearer?: number; notes?: string };
}

const ORDERS: Order[] = [
  {
    key: 'diverter',
    from: 'norrick',
    status: 'ordered',
    daysAgo: 0,
    items: [material('diverter', 2)],
    notes: 'Ewa picks one up tomorrow at seven.',
  },
  {
    key: 'restock',
    from: 'severn',
    status: 'draft',
    daysAgo: 1,
    items: [material('cleaner', 24), material('trv', 20)],
  },
  {
    key: 'showers',
    from: 'bath',
    status: 'ordered',
    daysAgo: 4,
    items: [material('cartridge', 6), material('waste', 10)],
  },
  {
    key: 'pipes',
    from: 'copper',
    status: 'received',
    daysAgo: 9,
    items: [material('pipe15', 90), material('pipe22', 45), material('elbow', 50)],
    bill: { status: 'awaiting_payment' },
  },
  {
    key: 'valves',
    from: 'severn',
    status: 'received',
    daysAgo: 16,
    items: [material('trv', 20), material('lockshield', 20)],
    bill: {
      status: 'disputed',
      dearer: 1.4,
      notes: 'They promised the old price until the end of the month.',
    },
  },
  {
    key: 'boilerParts',
    from: 'norrick',
    status: 'received',
    daysAgo: 38,
    items: [material('electrode', 10), material('seal', 25), material('vessel', 4)],
    bill: { status: 'paid' },
  },
  {
    key: 'mistake',
    from: 'bath',
    status: 'cancelled',
    daysAgo: 44,
    items: [material('flexi', 400)],
    notes: '40, not 400',
  },
];

/**
 * Amounts here are in whole currency units, not cents: 186.4 gives a tax of 37.28. The position in
 * the list is the key of the id, so new entries belong at the end if the ids are to stay.
 */
const EXPENSES: [
  daysAgo: number,
  amount: number,
  category: string,
  description: string,
  supplier: string | null,
][] = [
  [6, 1450, 'rent', 'Rent of the yard', 'Fold Lane Estates'],
  [11, 186.4, 'utilities', 'Electricity', 'Westerly Power'],
  [13, 640, 'tools', 'Press tool, second-hand', 'Copperline Merchants'],
  [19, 395, 'training', 'Gas course for Marcus', 'Severn Trades College'],
  [24, 118, 'marketing', 'Leaflets', null],
  [36, 1450, 'rent', 'Rent of the yard', 'Fold Lane Estates'],
  [40, 310, 'professional', 'Accountant', 'Lorrimer & Slade'],
];

export function makePurchasing(calendar: Calendar, users: UserIds): Rows {
  // The extra minutes reach further back. An order is created 100 and placed 40 minutes beyond its
  // full days, so the hour between them stays in the past even for an order of today.
  const daysAgo = (days: number, minutes = 0) => calendar.ago(days * 24 * 60 + minutes);
  // Dearer is added to the price of one unit, before rounding to cents. Both callers wrap this in
  // an arrow function, and must: handed straight to map, it would take the index of the item for
  // the second argument and raise the prices.
  const toOrderLine = ({ id: materialId, name, quantity, unitCost }: CatalogueItem, dearer = 0) => ({
    materialId,
    description: name,
    quantity,
    unitCost: toCents(unitCost + dearer) / 100,
  });
  return {
    purchase_orders: ORDERS.map((order) => ({
      id: id('order', order.key),
      ...inBusiness,
      status: order.status,
      supplier_id: id('supplier', order.from),
      warehouse_id: order.key === 'valves' ? lockUp : null,
      line_items: order.items.map((item) => toOrderLine(item)),
      notes: order.notes,
      created_at: daysAgo(order.daysAgo, 100),
      ordered_at: order.status === 'draft' ? null : daysAgo(order.daysAgo, 40),
      received_at: order.status === 'received' ? daysAgo(order.daysAgo - 3) : null,
    })),
    supplier_invoices: ORDERS.flatMap((order, place) => {
      // An order without a bill adds no row but keeps its place, so the numbers have gaps: the
      // fourth order gets 20418 + 31 * 3 = 20511. The bill is issued on the day the goods arrive
      // and due 30 days later; for an order 38 days old that is 35 and 5 days ago.
      if (!order.bill) return [];
      // An undefined dearer falls back to 0. With 1.4, the 20 + 20 valves cost 56.00 more before
      // tax than on the order.
      const lines = order.items.map((item) => toOrderLine(item, order.bill?.dearer));
      // Each line is rounded to cents before it is added, so the subtotal is a whole number and
      // matches the lines as printed.
      const subtotal = lines.reduce((sum, line) => sum + toCents(line.quantity * line.unitCost), 0);
      // Rounded once, on the sum and not on each line: 1003 cents give 200.6, so 201, and a total
      // of 12.04.
      const tax = Math.round(subtotal * 0.2);
      return {
        id: id('bill', order.key),
        ...inBusiness,
        supplier_id: id('supplier', order.from),
        number: `SI-${20418 + 31 * place}`,
        issued_on: calendar.day(3 - order.daysAgo),
        due_on: calendar.day(33 - order.daysAgo),
        subtotal: subtotal / 100,
        tax: tax / 100,
        total: (subtotal + tax) / 100,
        status: order.bill.status,
        purchase_order_id: id('order', order.key),
        line_items: lines,
        notes: order.bill.notes,
      };
    }),
    business_expenses: EXPENSES.map(([days, amount, category, description, supplier], place) => ({
      id: id('business expense', place),
      ...inBusiness,
      ...{ amount, category, description, supplier },
      // Amounts are before tax; rent has none.
      tax_amount: category === 'rent' ? 0 : toCents(amount * 0.2) / 100,
      tax_reclaimable: category !== 'rent',
      incurred_by: users[emailOf('joanne')],
      expense_date: calendar.day(-days),
    })),
  };
}
