import { buildOnce } from './build-once';
import { roundHalfUp, toCents } from './money';

type Amount = number | string | null;

interface StockRecord {
  id: string;
  name: string;
  sku: string | null;
  supplier_id: string | null;
}

export interface PriceBookLists {
  products?: readonly (StockRecord & { cost_price: Amount; unit_price: Amount })[];
  materials?: readonly (StockRecord & { unit_cost: Amount; retail_price: Amount })[];
  services?: readonly { id: string; name: string; category: string | null; default_price: Amount }[];
  bundles?: readonly {
    id: string;
    name: string;
    customer_facing_description: string | null;
    items: readonly { quantity: number; unitPrice: number }[] | null;
  }[];
  suppliers?: readonly { id: string; name: string }[];
}

export interface PriceBookRow {
  id: string;
  type: 'product' | 'material' | 'service' | 'bundle';
  name: string;
  subLabel: string | null;
  /** Services and bundles have a price only: no cost, margin or supplier. */
  costCents: number | null;
  priceCents: number;
  marginCents: number | null;
  marginPercent: number | null;
  supplierName: string | null;
}

export type PriceBookSort = 'name' | 'price' | 'margin';

const toNumber = (amount: Amount | undefined) => Number(amount ?? 0);

/** Everything the business sells, as one list sorted by name. */
export function buildPriceBook(lists: PriceBookLists): PriceBookRow[] {
  const { products = [], materials = [], services = [], bundles = [], suppliers = [] } = lists;
  const supplierNames = new Map(suppliers.map((supplier) => [supplier.id, supplier.name]));

  const stockRow = (
    type: 'product' | 'material',
    record: StockRecord,
    cost: Amount,
    price: Amount,
  ): PriceBookRow => {
    const costCents = toCents(toNumber(cost));
    const priceCents = toCents(toNumber(price));
    const marginCents = priceCents - costCents;
    return {
      id: record.id,
      type,
      name: record.name,
      subLabel: record.sku,
      costCents,
      priceCents,
      marginCents,
      marginPercent: priceCents === 0 ? null : roundHalfUp((marginCents / priceCents) * 100),
      supplierName: supplierNames.get(record.supplier_id ?? '') ?? null,
    };
  };
  const priceOnly = { costCents: null, marginCents: null, marginPercent: null, supplierName: null };

  const rows = [
    ...products.map((product) => stockRow('product', product, product.cost_price, product.unit_price)),
    ...materials.map((item) => stockRow('material', item, item.unit_cost, item.retail_price)),
    ...services.map(
      ({ id, name, category, default_price }): PriceBookRow => ({
        ...priceOnly,
        id,
        type: 'service',
        name,
        subLabel: category,
        priceCents: toCents(toNumber(default_price)),
      }),
    ),
    ...bundles.map(
      ({ id, name, customer_facing_description, items }): PriceBookRow => ({
        ...priceOnly,
        id,
        type: 'bundle',
        name,
        subLabel: customer_facing_description,
        priceCents: toCents((items ?? []).reduce((sum, item) => sum + item.quantity * item.unitPrice, 0)),
      }),
    ),
  ];
  return sortPriceBook(rows, 'name');
}

const nameOrder = buildOnce(() => new Intl.Collator());

/** A sorted copy: by name, or highest price or margin first with rows without a margin last. */
export function sortPriceBook(rows: readonly PriceBookRow[], sort: PriceBookSort): PriceBookRow[] {
  const rank = (row: PriceBookRow) => {
    if (sort === 'price') return row.priceCents;
    return sort === 'margin' ? (row.marginCents ?? Number.NEGATIVE_INFINITY) : 0;
  };
  const { compare } = nameOrder();
  return [...rows].sort((a, b) => (rank(a) === rank(b) ? compare(a.name, b.name) : rank(b) - rank(a)));
}

/** What a material costs the customer on a line: its retail price, or its cost while it has none. */
export function materialSellPrice(retailPrice: Amount | undefined, unitCost: Amount | undefined): number {
  const retail = toNumber(retailPrice);
  return retail > 0 ? retail : toNumber(unitCost);
}
