import { amountText, readAmount } from '@/rules';

/** The number in a field, 0 while there is none. Whoever sends it asks `isUnclearAmount` first. */
export const numberIn = (typed: string): number => readAmount(typed, { fine: true }) ?? 0;

export const oneMore = (typed: string): string => amountText(numberIn(typed) + 1);
