import { DAY_MS, dayToMs } from './day-keys';

/** Whole days from one day key to another, negative when the second is earlier; NaN when one is no date. */
export function daysBetween(from: string, to: string): number {
  return Math.round((dayToMs(to) - dayToMs(from)) / DAY_MS) + 0;
}
