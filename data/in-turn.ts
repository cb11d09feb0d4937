export type InTurn = <Result>(task: () => Promise<Result>) => Promise<Result>;

/** Makes a line in which each task waits for the one before it, however that one ends. */
export function createLine(): InTurn {
  let last: Promise<unknown> = Promise.resolve();
  return (task) => {
    const run = last.then(task);
    last = run.catch(() => undefined);
    return run;
  };
}
