import { useEffect, useSyncExternalStore } from 'react';
import { drafts, editDrafts, holdsSomething, isSame, type StoredDraft, takeAway } from './draft-store';
import { newOperationId } from './operation-ids';
import { useSession } from './session';
import { mayHaveArrived } from './use-write';

export { keepForDraft } from './draft-store';

/** The sendings that this run of the app has begun. */
const underWay = new Set<string>();
/** Those of them that repeat one that had no answer. */
const repeated = new Set<string>();

const isLeftOpen = ({ sending, value }: StoredDraft): boolean =>
  sending !== undefined &&
  (!underWay.has(sending.id) || repeated.has(sending.id)) &&
  isSame(sending.value, value);

interface DraftOptions<Value> {
  /** Names the place: the form and its record, such as `job-note:` and the job's id. */
  record: string;
  /** What the place is empty with: texts, lists and records that JSON can hold. */
  initial: Value;
}

export interface Draft<Value> {
  value: Value;
  change: (next: Value | ((now: Value) => Value)) => void;
  /** It is on its way, also if that began before this page was opened. */
  isSending: boolean;
  /** It has been sent as it is, but the app ended before the answer, or none came: it may have arrived. */
  wasInterrupted: boolean;
  /**
   * Sends the draft as it is now, and then takes away what was sent; what was written on meanwhile stays. The id
   * stays the same for the same content, so that nothing arrives twice.
   */
  send: <Answer>(write: (value: Value, id: string) => Promise<Answer>) => Promise<Answer>;
  drop: () => void;
}

/** What a member types or picks, kept on the phone for them and the record until it is sent. */
export function useDraft<Value>({ record, initial }: DraftOptions<Value>): Draft<Value> {
  const userId = useSession().session?.user.id ?? '';
  const isOwn = (draft: StoredDraft) => draft.userId === userId && draft.record === record;
  const find = () => drafts.now().find(isOwn);
  const stored = useSyncExternalStore(drafts.subscribe, find);
  useEffect(
    () => () => {
      void drafts.save();
    },
    [],
  );

  const read = (draft: StoredDraft | undefined): Value => (draft ? (draft.value as Value) : initial);

  function edit(change: (draft: StoredDraft) => StoredDraft) {
    const before = find() ?? { userId, record, value: initial, initial };
    editDrafts((all) => {
      const changed = change(all.find(isOwn) ?? before);
      const others = all.filter((draft) => !isOwn(draft));
      return holdsSomething(changed) ? [...others, changed] : others;
    });
  }

  return {
    value: read(stored),
    isSending: stored?.sending !== undefined && underWay.has(stored.sending.id),
    wasInterrupted: stored !== undefined && isLeftOpen(stored),
    change(next) {
      const value = next instanceof Function ? next(read(find())) : next;
      edit(({ sending, ...draft }) => {
        const isGone = sending && !underWay.has(sending.id) && isSame(value, draft.initial);
        return { ...draft, value, ...(!isGone && { sending }) };
      });
    },
    async send(write) {
      const draftNow = find();
      const earlier = draftNow?.sending;
      const value = read(draftNow);
      const id = earlier && isSame(earlier.value, value) ? earlier.id : newOperationId();
      if (draftNow && isLeftOpen(draftNow)) repeated.add(id);
      underWay.add(id);
      edit((draft) => ({ ...draft, sending: { id, value } }));
      void drafts.save();
      // Only this sending's own draft: by its end somebody else may have signed in.
      const settle = (change: (draft: StoredDraft) => StoredDraft) => {
        underWay.delete(id);
        repeated.delete(id);
        editDrafts((all) =>
          all.map((draft) => (draft.sending?.id === id ? change(draft) : draft)).filter(holdsSomething),
        );
        return drafts.save();
      };
      try {
        const answer = await write(value, id);
        await settle(takeAway);
        return answer;
      } catch (error) {
        await settle(({ sending, ...draft }) => (mayHaveArrived(error) ? { ...draft, sending } : draft));
        throw error;
      }
    },
    drop: () => editDrafts((all) => all.filter((draft) => !isOwn(draft))),
  };
}

interface DraftWrite<Input, Answer> {
  mutateAsync: (input: Input) => Promise<Answer>;
  error: Error | null;
}

/** The write of a form that is kept as a draft, for `useSubmit`: what has arrived leaves the draft. */
export const sendingDraft = <Input, Answer>(
  draft: Pick<Draft<unknown>, 'send' | 'isSending'>,
  { mutateAsync, error }: DraftWrite<Input, Answer>,
) => ({
  mutateAsync: (input: Input) => draft.send(() => mutateAsync(input)),
  error,
  isSending: draft.isSending,
});

/** Whether something that was typed or picked at the place has not been sent. */
export const holdsDraft = (record: string): boolean => drafts.now().some((draft) => draft.record === record);
