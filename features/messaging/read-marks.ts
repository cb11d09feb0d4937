/** Whether something came after the mark up to which somebody has read. Both as the service wrote them. */
export const isLater = (at: string, mark: string | null): boolean =>
  mark === null || Date.parse(at) > Date.parse(mark);

/** Conditions for a table's `or`: a mark only ever moves on. */
export const marksLessThan = (column: string, upTo: string): string =>
  `${column}.is.null,${column}.lt."${upTo}"`;
