import { useT } from '@/data/translation';
import { ClockedInTag } from '@/features/planning/clocked-in';
import type { Translator } from '@/i18n';
import { dayKey, formatDate, formatTime, ListRow, type Palette } from '@/ui';
import type { JobListItem } from './job-list';
import { StageChip } from './stages/stage-chip';
import type { ResolvedStage } from './stages/workflow-stages';

interface JobRowProps {
  palette: Palette;
  job: JobListItem;
  stage: ResolvedStage | undefined;
  /** The member's time runs on it. */
  clockedIn: boolean;
  /** The device's day key: a job of today shows its time alone. */
  today: string;
  last: boolean;
  onPress: () => void;
}

export function JobRow({ palette, job, stage, clockedIn, today, last, onPress }: JobRowProps) {
  const t = useT();
  const { number, customerName, propertyLabel } = job;
  return (
    <ListRow
      palette={palette}
      title={job.title}
      subtitle={[number !== null && `#${number}`, customerName, propertyLabel].filter(Boolean).join(' · ')}
      trailing={
        <>
          {clockedIn && <ClockedInTag palette={palette} jobId={job.id} />}
          <StageChip palette={palette} stage={stage} fallbackKey={job.workflowStageKey} />
        </>
      }
      meta={whenText(t, job.scheduledStart, today)}
      last={last}
      onPress={onPress}
    />
  );
}

function whenText(t: Translator, start: string | null, today: string): string {
  const date = new Date(start ?? '');
  if (Number.isNaN(date.getTime())) return t('mobile.member.notScheduled');
  const time = formatTime(date);
  if (dayKey(date) === today) return time;
  return t('mobile.jobList.dayAndTime', { day: formatDate(date, { weekday: 'short', year: 'never' }), time });
}
