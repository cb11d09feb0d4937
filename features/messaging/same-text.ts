import { containing } from '@/data/search-text';
import { DAY_MS, firstUnits } from '@/rules';

/** An address has no room for all of a long text. */
const BEGINNING = 100;

/** For a message whose sending had no answer: what may have come of it, to be compared in full on the phone. */
export const mayHoldText = (text: string): string => containing(firstUnits(text, BEGINNING), 'body');

/** Longer ago, the same words were another message. */
export const aDayAgo = (): string => new Date(Date.now() - DAY_MS).toISOString();
