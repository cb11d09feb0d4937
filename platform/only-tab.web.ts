/** Runs the task while no other tab runs one. Pages served over plain HTTP have no locks: there it just runs. */
export const asOnlyTab = <Result>(task: () => Promise<Result>): Promise<Result> =>
  'locks' in navigator ? navigator.locks.request('tavrel-only-tab', task) : task();
