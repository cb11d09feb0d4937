import { createLine } from '../in-turn';

/** One write of this phone is on its way at a time, whether tried at once or sent from the outbox. */
export const inTurn = createLine();

/** Gives, when the turn has come, the function that ends it. */
export const takeTurn = (): Promise<() => void> =>
  new Promise((begin) => {
    void inTurn(() => new Promise<void>((end) => begin(end)));
  });
