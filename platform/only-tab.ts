/** A phone runs the app once. */
export const asOnlyTab = <Result>(task: () => Promise<Result>): Promise<Result> => task();
