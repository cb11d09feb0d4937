import { useSyncExternalStore } from 'react';
import { drafts, editDrafts } from '@/data/sending/draft-store';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { type Palette, UnsentWords } from '@/ui';

const GONE = { checklist: 'mobile.queue.checklistGone', 'safety-form': 'mobile.queue.formGone' } as const;

/** Where the phone keeps what is being typed into a list of the job. */
export const answerPlace = (kind: keyof typeof GONE, listId: string, questionId: string, jobId: string) =>
  `${kind}:${listId}:${questionId}:${jobId}` as const;

interface LeftAnswersProps {
  palette: Palette;
  kind: keyof typeof GONE;
  jobId: string;
  /** Those that are on the job. */
  lists: readonly { id: string }[];
}

/** What the member has typed into a list that somebody has taken off the job since. */
export function LeftAnswers({ palette, kind, jobId, lists }: LeftAnswersProps) {
  const t = useT();
  const userId = useSession().session?.user.id;
  const all = useSyncExternalStore(drafts.subscribe, drafts.now);
  const left = all.filter(
    (draft) =>
      draft.userId === userId &&
      draft.place.startsWith(`${kind}:`) &&
      draft.place.endsWith(`:${jobId}`) &&
      !lists.some(({ id }) => draft.place.startsWith(`${kind}:${id}:`)),
  );
  return (
    <UnsentWords
      palette={palette}
      title={t(GONE[kind])}
      text={left.flatMap(({ value }) => value).join('\n')}
      onDiscard={() => editDrafts((now) => now.filter((draft) => !left.includes(draft)))}
    />
  );
}
