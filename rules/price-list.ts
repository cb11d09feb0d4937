import { type KeyedMessage, message } from '@/i18n';
import { groupBy } from './group-by';
import { applyMarkup, type Markup } from './markup';
import { roundToCent } from './money';

export interface PriceListRow {
  /** The row's number in the file. */
  line: number;
  sku: string;
  /** Null when the column could not be read. */
  cost: number | null;
}

export interface StockedItem extends Markup {
  itemType: 'material' | 'product';
  id: string;
  sku: string | null;
  name: string;
  cost: number;
  sell: number;
}

export interface PriceChange {
  itemType: StockedItem['itemType'];
  id: string;
  sku: string;
  name: string;
  oldCost: number;
  newCost: number;
  oldSell: number;
  newSell: number;
  sellFollowsCost: boolean;
}

export interface PriceListMatch {
  changes: PriceChange[];
  unchanged: { sku: string; name: string }[];
  unmatched: { line: number; sku: string }[];
  problems: { line: number; message: KeyedMessage }[];
  duplicateSkus: string[];
}

/** Costs closer than this are the same price. */
const SAME_COST = 0.005;

const skuKey = (sku: string | null) => sku?.trim().toLowerCase() ?? '';

/** What a supplier's price list would change; nothing is saved here. */
export function matchPriceList(rows: readonly PriceListRow[], items: readonly StockedItem[]): PriceListMatch {
  const rowsBySku = groupBy(rows, (row) => skuKey(row.sku));
  const itemsBySku = groupBy(items, (item) => skuKey(item.sku));
  const isDuplicate = (key: string) => key !== '' && (rowsBySku.get(key)?.length ?? 0) > 1;
  const match: PriceListMatch = {
    changes: [],
    unchanged: [],
    unmatched: [],
    problems: [],
    duplicateSkus: [...rowsBySku.keys()].filter(isDuplicate).sort(),
  };

  for (const { line, sku, cost } of rows) {
    const key = skuKey(sku);
    if (isDuplicate(key)) continue;
    const problem = findRowProblem(key, cost);
    const matched = itemsBySku.get(key);
    if (problem) match.problems.push({ line, message: problem });
    else if (!matched) match.unmatched.push({ line, sku: sku.trim() });
    else for (const item of matched) compareCost(item, roundToCent(cost ?? 0), match);
  }
  return match;
}

function findRowProblem(key: string, cost: number | null): KeyedMessage | undefined {
  if (key === '') return message('errors.priceList.noSku');
  if (cost === null || !Number.isFinite(cost)) return message('errors.priceList.noPrice');
  return cost < 0 ? message('errors.priceList.negativePrice') : undefined;
}

function compareCost(item: StockedItem, newCost: number, match: PriceListMatch): void {
  const { itemType, id, name, cost: oldCost, sell: oldSell, markupType, markupValue } = item;
  const sku = item.sku ?? '';
  if (Math.abs(newCost - oldCost) < SAME_COST) {
    match.unchanged.push({ sku, name });
    return;
  }
  const sellFollowsCost = Boolean(markupType) && markupValue != null;
  const newSell = sellFollowsCost ? applyMarkup(newCost, markupType, markupValue) : oldSell;
  match.changes.push({ itemType, id, sku, name, oldCost, newCost, oldSell, newSell, sellFollowsCost });
}

export function countSellPriceChanges(match: PriceListMatch): number {
  return match.changes.filter((change) => change.sellFollowsCost).length;
}
