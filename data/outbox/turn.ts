import { asOnlyTab } from '@/platform/only-tab';
import { createLine } from '../in-turn';

const line = createLine();

/** One write is on its way at a time, whether tried at once or sent from the outbox. */
export const inTurn = <Result>(task: () => Promise<Result>): Promise<Result> => line(() => asOnlyTab(task));

/** Gives, when the turn has come, the function that ends it. */
export const takeTurn = (): Promise<() => void> =>
  new Promise((begin) => {
    void inTurn(() => new Promise<void>((end) => begin(end)));
  });
