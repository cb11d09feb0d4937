/** Whether something came after the mark up to which somebody has read. Both as the service wrote them. */
export const isLater = (at: string, mark: string | null): boolean =>
  mark === null || Date.parse(at) > Date.parse(mark);
