import { useState } from 'react';
import { useDraft } from '@/data/drafts';

/** Closes a sheet: what was begun in it goes, but not what the member has tried to send. */
export function useClosing({ form, isIdle }: { form?: string; isIdle: boolean }, close: () => void) {
  const { isBegun, drop } = useDraft({ record: form ?? '', initial: undefined });
  const [wasLeft] = useState(isBegun);
  return () => {
    if (isIdle && !wasLeft) drop();
    close();
  };
}
