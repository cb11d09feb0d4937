import { isAuthRetryableFetchError } from '@supabase/supabase-js';
import { useState } from 'react';

/** The auth client reports a lost connection like a refusal. Nothing was answered, so here it is thrown. */
export function answered<Answer extends { error: unknown }>(answer: Answer): Answer {
  if (isAuthRetryableFetchError(answer.error)) throw answer.error;
  return answer;
}

/** The requests of a small form: one at a time, and the words that say why the last one failed. */
export function useAttempt(unreachable: string) {
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState<string | null>(null);

  return {
    busy,
    message,
    clearMessage: () => setMessage(null),
    /** `work` gives the words for a refusal, or nothing; what it throws counts as a service out of reach. */
    async run(work: () => Promise<string | null>): Promise<void> {
      setBusy(true);
      setMessage(null);
      const failure = await work().catch((error) => {
        console.warn('[auth] no answer from the service', error);
        return unreachable;
      });
      setMessage(failure);
      setBusy(false);
    },
  };
}

export type Attempt = ReturnType<typeof useAttempt>;
