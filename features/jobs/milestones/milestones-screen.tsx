import { useLocalSearchParams } from 'expo-router';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { type Palette, PermittedScreen, Screen, useFieldReveal, usePalette } from '@/ui';
import { AddMilestone } from './add-milestone';
import { Schedule } from './schedule';

/** Bills a long job in stages. */
export function JobMilestonesScreen() {
  const t = useT();
  const palette = usePalette();
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <PermittedScreen
      title={t('jobs.paymentSchedule.title')}
      permission="invoices:write"
      refusal={t('mobile.milestones.noPermission')}
    >
      <Milestones key={id} palette={palette} jobId={id} />
    </PermittedScreen>
  );
}

function Milestones({ palette, jobId }: { palette: Palette; jobId: string }) {
  const currency = useCurrency();
  const scrolling = useFieldReveal();
  return (
    <Screen palette={palette} scroll {...scrolling}>
      <Schedule palette={palette} jobId={jobId} currency={currency} />
      <AddMilestone palette={palette} jobId={jobId} />
    </Screen>
  );
}
