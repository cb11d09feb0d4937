import { useState } from 'react';
import { useDebouncedSearch } from '@/ui';
import { PICK_PAGE_SIZE, type PickScope } from './pick-list';

export type PickView = ReturnType<typeof usePickView>;

/**
 * What the member looks at: which way the stock goes, the other place, what they search for, and the page. It begins
 * with the list that they have left unfinished.
 */
export function usePickView(vanId: string, firstPlaceId: string, left?: PickScope) {
  const isReturn = left?.fromWarehouseId === vanId;
  const [direction, setDirection] = useState<'load' | 'return'>(isReturn ? 'return' : 'load');
  const [placeId, setPlaceId] = useState(
    (isReturn ? left.toWarehouseId : left?.fromWarehouseId) ?? firstPlaceId,
  );
  const [typed, setTyped] = useState('');
  const search = useDebouncedSearch(typed).trim();

  // A page belongs to its view: any other view begins at its first one.
  const view = [direction, placeId, search].join('\n');
  const [turned, setTurned] = useState({ view, page: 0 });
  const page = turned.view === view ? turned.page : 0;
  const turnTo = (next: number) => setTurned({ view, page: next });

  const isLoading = direction === 'load';
  const scope: PickScope = {
    fromWarehouseId: isLoading ? placeId : vanId,
    toWarehouseId: isLoading ? vanId : placeId,
    ...(search !== '' && { search }),
    limit: PICK_PAGE_SIZE,
    offset: page * PICK_PAGE_SIZE,
  };
  return {
    direction,
    isLoading,
    placeId,
    typed,
    search,
    page,
    scope,
    turnTo,
    setPlaceId,
    setTyped,
    setDirection(next: 'load' | 'return') {
      setDirection(next);
      turnTo(0);
    },
  };
}
