import { roundToCent } from './money';

/** How an item's sell price follows its cost; none set, or no value, means that it does not. */
export interface Markup {
  markupType?: string | null;
  markupValue?: number | null;
}

export function applyMarkup(
  cost: number,
  markupType: Markup['markupType'],
  markupValue: Markup['markupValue'],
): number {
  if (!markupType || markupValue == null) return cost;
  return roundToCent(markupType === 'percent' ? cost * (1 + markupValue / 100) : cost + markupValue);
}
