import { useState } from 'react';

interface ListRead<Item> {
  data: unknown;
  items: Item[];
  /** Nothing is there yet, and it is being fetched. */
  isLoading: boolean;
}

/** A list's rows. While those of a new search are on their way the last ones stay, so that nothing blinks. */
export function useSteadyRows<Item>({ data, items, isLoading }: ListRead<Item>): Item[] {
  const [last, setLast] = useState({ data, items });
  if (!isLoading && data !== last.data) setLast({ data, items });
  return isLoading ? last.items : items;
}
