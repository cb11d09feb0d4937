import type { PlaceName } from '@/data/sending/places';
import { useFormDraft } from '@/data/sending/use-draft';

/** Closes a sheet: what was begun in it goes, but not what the member has tried to send. */
export function useClosing({ place, isIdle }: { place?: PlaceName; isIdle: boolean }, close: () => void) {
  const { wasLeft, drop } = useFormDraft(place);
  return () => {
    if (isIdle && !wasLeft) drop();
    close();
  };
}
