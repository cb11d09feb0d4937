import { type Mutation, useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { ListGone, refusedWrite } from '@/data/outbox';
import { useT } from '@/data/translation';
import { describeError, useToast } from '@/ui';

/** Tells of a write that was refused after its page had been left, or whose place goes: nothing else does. */
export function useLateRefusals(): void {
  const client = useQueryClient();
  const { showToast } = useToast();
  const t = useT();
  const tell = useEffectEvent((error: unknown) => {
    const write = refusedWrite(error);
    if (!write) return;
    const title = t(write.labelKey, write.labelValues);
    showToast({ title, description: describeError(error), variant: 'error' });
  });

  useEffect(() => {
    /** How many components follow each write. */
    const followers = new WeakMap<Mutation, number>();
    return client.getMutationCache().subscribe((event) => {
      if (!event.mutation) return;
      const count = followers.get(event.mutation) ?? 0;
      if (event.type === 'observerAdded') followers.set(event.mutation, count + 1);
      if (event.type === 'observerRemoved') followers.set(event.mutation, count - 1);
      if (event.type !== 'updated' || event.action.type !== 'error') return;
      const { error } = event.action;
      if (count === 0 || error instanceof ListGone) tell(error);
    });
  }, [client]);
}
