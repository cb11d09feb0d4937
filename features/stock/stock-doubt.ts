import type { UseMutationResult, UseQueryResult } from '@tanstack/react-query';
import { isUnanswered } from '@/data/sending/send-once';
import { useT } from '@/data/translation';
import { confirmStep, describeError, type Edits, type Sender } from '@/ui';

/** What lay there before something was sent, as long as nobody knows whether that has arrived. */
interface Doubt {
  /** The item's. */
  name: string;
  figure: number;
  /** When it was over, or went out. */
  at: number;
  /** Absent when the app ended first. */
  reason?: string;
}

/** Belongs to what a stock form is empty with. */
export const NO_DOUBT: { doubt: Doubt | null } = { doubt: null };

interface StockDoubt<Data, Input, Answer> {
  read: UseQueryResult<Data>;
  write: Sender<Input, Answer> & Pick<UseMutationResult, 'submittedAt'>;
  /** Keeps the doubt on the phone, beside what was typed. */
  form: Pick<Edits<typeof NO_DOUBT>, 'fields' | 'edit'>;
  /** What was put in or moved, for the list of what may not have arrived. */
  name: string;
  /** How much lies there, by what was read. */
  onHand: (data: Data | undefined) => number;
  say: (quantity: number) => string;
}

/**
 * Nobody can look for stock that was put in or moved: after a lost answer only the figure tells whether it was. So
 * nothing is sent again before that has been read, and once it has changed the member decides.
 */
export function useStockDoubt<Data, Input, Answer>(options: StockDoubt<Data, Input, Answer>) {
  const { read, write, form, name, onHand, say } = options;
  const t = useT();
  const now = onHand(read.data);
  const doubt = write.isSending ? null : form.fields.doubt;
  const isReadSince =
    read.fetchStatus === 'idle' && !read.isError && read.dataUpdatedAt > (doubt?.at ?? write.submittedAt);
  const hasChanged = doubt !== null && doubt.figure !== now;
  const figure = hasChanged ? `${say(doubt.figure)} → ${say(now)}` : say(now);
  const reason = doubt
    ? (doubt.reason ?? t('mobile.queue.interrupted'))
    : write.error && describeError(write.error);

  return {
    /** Why the last try has failed, or may have, and what lies there now. */
    problem: reason && [reason, ...(isReadSince ? [figure] : [])].join('\n'),
    isLooking: doubt !== null && read.isFetching,
    /** What `useSubmit` sends with. */
    sender: {
      ...write,
      async mutateAsync(input: Input): Promise<Answer> {
        form.edit({ doubt: { name, figure: now, at: Date.now() } });
        try {
          return await write.mutateAsync(input);
        } catch (error) {
          const open = { name, figure: now, at: Date.now(), reason: describeError(error) };
          form.edit({ doubt: isUnanswered(error) ? open : null });
          throw error;
        }
      },
    },
    onceSure(label: string, send: () => void) {
      if (!doubt || (isReadSince && !hasChanged)) return send();
      if (!isReadSince) return void read.refetch();
      confirmStep({
        title: label,
        message: figure,
        cancelLabel: t('common.cancel'),
        confirmLabel: label,
        onConfirm: send,
      });
    },
  };
}
