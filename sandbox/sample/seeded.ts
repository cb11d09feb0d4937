import { hash } from 'node:crypto';

/** The id of what has this name: the same on every start, so that a link into the sample stays good. */
export function namedId(...name: (string | number)[]): string {
  const hex = hash('sha1', name.join('/'), 'hex');
  return [
    hex.slice(0, 8),
    hex.slice(8, 12),
    `4${hex.slice(13, 16)}`,
    `a${hex.slice(17, 20)}`,
    hex.slice(20, 32),
  ].join('-');
}

export interface Dice {
  /** A whole number, both ends included. */
  between(least: number, most: number): number;
  /** True in so many throws of a hundred. */
  chance(percent: number): boolean;
  pick<Item>(items: readonly Item[]): Item;
}

/** Throws the same on every start. Each area has dice of its own, so that enriching one leaves the others be. */
export function makeDice(seed: string): Dice {
  let state = Number.parseInt(hash('sha1', seed, 'hex').slice(0, 8), 16);
  const next = () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  const between = (least: number, most: number) => least + Math.floor(next() * (most - least + 1));
  return {
    between,
    chance: (percent) => next() * 100 < percent,
    pick(items) {
      const item = items[between(0, items.length - 1)];
      if (item === undefined) throw new Error('There is nothing to pick from');
      return item;
    },
  };
}

/** Holds every item as often as its weight says, for `pick`. */
export function makeBag<Item>(items: readonly Item[], weightOf: (item: Item) => number): Item[] {
  return items.flatMap((item) => Array.from({ length: weightOf(item) }, () => item));
}
