import { containing } from '@/data/reading/search-text';
import { firstUnits } from '@/rules';

/** An address has no room for all of a long text. */
const BEGINNING = 100;

/** For a message whose sending had no answer: what may have come of it, to be compared in full on the phone. */
export const mayHoldText = (text: string): string => containing(firstUnits(text, BEGINNING), 'body');
