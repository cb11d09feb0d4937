import { useT } from '@/data/translation';
import { RecordScreen, Screen, usePalette } from '@/ui';
import { BillTime } from './bill-time';
import { useJobTimeEntries } from './job-time';
import { LogTime } from './log-time';
import { Logged } from './logged';

/** The time that went into the job, and its way onto the bill. */
export function JobTimeScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('jobs.timeTracking.title')}
      permission="jobs:write"
      refusal={t('mobile.jobTime.noPermission')}
      page={JobTime}
    />
  );
}

function JobTime({ id }: { id: string }) {
  const palette = usePalette();
  const entries = useJobTimeEntries(id);
  return (
    <Screen palette={palette} scroll>
      <BillTime palette={palette} jobId={id} entries={entries} />
      <LogTime palette={palette} jobId={id} />
      <Logged palette={palette} entries={entries} />
    </Screen>
  );
}
