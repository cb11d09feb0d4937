import { answerWithin } from '../answer-within';
import { editItem, findItem } from './store';

export interface Position {
  latitude: number;
  longitude: number;
}

/** Longer than finding one may take; nothing may hold up the outbox for good. */
const LONGEST_SEARCH = 8000;

const searches = new Map<string, Promise<void>>();

/** Adds to a tap that is written down already where it was made, if that is found before it is sent. */
export function expectPosition(id: string, search: Promise<Position | null>): void {
  const found = answerWithin(
    LONGEST_SEARCH,
    search.catch(() => null),
    null,
  ).then((position) => {
    searches.delete(id);
    const payload = findItem(id)?.payload;
    if (position && payload && 'latitude' in payload) editItem(id, { payload: { ...payload, ...position } });
  });
  searches.set(id, found);
}

/** The position as the item knows it once the search is over; nothing for writes that tell none. */
export async function positionOf(
  id: string,
): Promise<{ latitude?: number | null; longitude?: number | null }> {
  await searches.get(id);
  const payload = findItem(id)?.payload;
  if (!payload || !('latitude' in payload)) return {};
  return { latitude: payload.latitude, longitude: payload.longitude };
}
