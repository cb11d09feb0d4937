import type { Draft } from '@/data/drafts';
import { type Sender, type Submit, type ToastMessage, useSubmit } from '@/ui';

interface Sending<Value, Input, Answer> {
  label: string;
  /** What goes to the service; null until there is enough. */
  toInput: (value: Value) => Input | null;
  done: (answer: Answer, input: Input) => ToastMessage | null;
  leave?: (answer: Answer) => void;
  /** The title of a toast that tells a failure. */
  couldNot?: string;
}

/** What a `SubmitFooter` needs to send a draft. What is written on meanwhile stays, and so does all that did not go. */
export function useSendDraft<Value, Input, Answer>(
  draft: Draft<Value>,
  { mutateAsync, error }: Sender<Input, Answer>,
  { label, toInput, done, leave, couldNot }: Sending<Value, Input, Answer>,
): { submit: Submit<Input>; input: Input | null } {
  const submit = useSubmit(
    {
      mutateAsync: (input: Input) => draft.send(() => mutateAsync(input)),
      error,
      isSending: draft.isSending,
    },
    { label, done, leave, couldNot },
  );
  return { submit, input: toInput(draft.value) };
}
