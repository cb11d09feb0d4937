import { useFormDraft } from '@/data/sending/use-draft';

/** Closes a sheet: what was begun in it goes, but not what the member has tried to send. */
export function useClosing({ form, isIdle }: { form?: string; isIdle: boolean }, close: () => void) {
  const { wasLeft, drop } = useFormDraft(form);
  return () => {
    if (isIdle && !wasLeft) drop();
    close();
  };
}
