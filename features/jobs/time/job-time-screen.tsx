import { useLocalSearchParams } from 'expo-router';
import { useT } from '@/data/translation';
import { PermittedScreen, Screen, usePalette } from '@/ui';
import { useJobTimeEntries } from '../job-time';
import { BillTime } from './bill-time';
import { LogTime } from './log-time';
import { Logged } from './logged';

/** The time that went into the job, and its way onto the bill. */
export function JobTimeScreen() {
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <PermittedScreen
      title={t('jobs.timeTracking.title')}
      permission="jobs:write"
      refusal={t('mobile.jobTime.noPermission')}
    >
      <JobTime key={id} jobId={id} />
    </PermittedScreen>
  );
}

function JobTime({ jobId }: { jobId: string }) {
  const palette = usePalette();
  const entries = useJobTimeEntries(jobId);
  return (
    <Screen palette={palette} scroll>
      <BillTime palette={palette} jobId={jobId} entries={entries} />
      <LogTime palette={palette} jobId={jobId} />
      <Logged palette={palette} entries={entries} />
    </Screen>
  );
}
