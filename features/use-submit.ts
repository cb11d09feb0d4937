import { useEffect, useRef } from 'react';
import { describeError, type ToastMessage, useToast } from '@/ui';

interface Submission<Input, Answer> {
  /** What the form's button says. */
  label: string;
  write: (input: Input) => Promise<Answer>;
  /** Closes the form, unless the member has already left it. */
  leave: (answer: Answer) => void;
  /** Says that it is done. */
  done: (answer: Answer, input: Input) => ToastMessage;
}

/** Sends a form, and tells how it went also those who did not wait for a poor signal. */
export function useSubmit<Input, Answer>({ label, write, leave, done }: Submission<Input, Answer>) {
  const { showToast } = useToast();
  const form = useRef({ open: true, sending: false });
  useEffect(() => {
    const { current } = form;
    current.open = true;
    return () => {
      current.open = false;
    };
  }, []);

  return (input: Input) => {
    const { current } = form;
    // A tap can come before the button shows that it is busy, and again while the form closes.
    if (current.sending) return;
    current.sending = true;
    write(input).then(
      (answer) => {
        if (current.open) leave(answer);
        showToast(done(answer, input));
      },
      (error) => {
        current.sending = false;
        // An open form shows by itself what went wrong.
        if (!current.open) showToast({ title: label, description: describeError(error), variant: 'error' });
      },
    );
  };
}
