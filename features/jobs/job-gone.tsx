import { useT } from '@/data/translation';
import { EmptyState, type Palette, Screen, UnsentWords } from '@/ui';
import { useNoteDraft } from './notes/job-notes';

/** Takes the page's place when there is no such job, or no longer. A note that was begun on it can be copied. */
export function JobGone({ palette, jobId }: { palette: Palette; jobId: string }) {
  const t = useT();
  const note = useNoteDraft(jobId);
  return (
    <Screen palette={palette} scroll centred>
      <EmptyState palette={palette} title={t('mobile.job.couldNotOpen')} body={t('mobile.gone.job')} />
      <UnsentWords palette={palette} title={t('common.notes')} text={note.value} onDiscard={note.drop} />
    </Screen>
  );
}
