import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { RecordScreen, Screen, useFieldReveal, usePalette } from '@/ui';
import { AddMilestone } from './add-milestone';
import { Schedule } from './schedule';

/** Bills a long job in stages. */
export function JobMilestonesScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('jobs.paymentSchedule.title')}
      permission="invoices:write"
      refusal={t('mobile.milestones.noPermission')}
      page={Milestones}
    />
  );
}

function Milestones({ id }: { id: string }) {
  const palette = usePalette();
  const currency = useCurrency();
  const scrolling = useFieldReveal();
  return (
    <Screen palette={palette} scroll {...scrolling}>
      <Schedule palette={palette} jobId={id} currency={currency} />
      <AddMilestone palette={palette} jobId={id} />
    </Screen>
  );
}
