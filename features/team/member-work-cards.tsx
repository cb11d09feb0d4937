import { useRouter } from 'expo-router';
import { Text } from 'react-native';
import { useBusinessTimezone, useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { hasEnded, useWorkflowStages } from '@/features/jobs/stages/workflow-stages';
import { zonedDateOf } from '@/rules';
import {
  Badge,
  Card,
  DetailRow,
  formatCurrency,
  formatDay,
  ListRow,
  type Palette,
  PartOfList,
  ReadSection,
  spacing,
  type,
} from '@/ui';
import {
  hoursLabel,
  isFinished,
  type MemberJob,
  type MemberWork,
  minutesOf,
  useMemberWork,
} from './member-work';

interface MemberWorkCardsProps {
  palette: Palette;
  memberId: string;
  isOwn: boolean;
}

/** What the member has done, and what they still have to do. */
export function MemberWorkCards({ palette, memberId, isOwn }: MemberWorkCardsProps) {
  const t = useT();
  const work = useMemberWork(memberId, isOwn);
  return (
    <>
      <Card palette={palette} title={t('mobile.member.theirWork')}>
        <ReadSection palette={palette} read={work}>
          {(done) => <Figures palette={palette} work={done} />}
        </ReadSection>
      </Card>
      {work.data && <AssignedJobs palette={palette} jobs={work.data.jobs} />}
    </>
  );
}

function Figures({ palette, work }: { palette: Palette; work: MemberWork }) {
  const t = useT();
  const currency = useCurrency();
  const { data: stages } = useWorkflowStages();
  const { jobs, timeEntries, revenueCents } = work;
  const finished = jobs.filter((job) => isFinished(job, stages));
  const figure = (label: string, value: string) => (
    <DetailRow numeric palette={palette} label={label} value={value} />
  );
  return (
    <>
      {figure(t('team.detail.jobsAssigned'), String(jobs.length))}
      {figure(t('team.detail.jobsCompleted'), String(finished.length))}
      {timeEntries && figure(t('team.detail.hoursLogged'), hoursLabel(minutesOf(timeEntries)))}
      {revenueCents !== null &&
        figure(t('team.detail.revenueGenerated'), formatCurrency(revenueCents, currency))}
    </>
  );
}

function AssignedJobs({ palette, jobs }: { palette: Palette; jobs: MemberJob[] }) {
  const t = useT();
  const router = useRouter();
  const zone = useBusinessTimezone();
  const { data: stages } = useWorkflowStages();
  const isClosed = (job: MemberJob) => hasEnded(stages, job.tradeConfigId, job.stageKey);
  const shown = [
    ...jobs.filter((job) => !isClosed(job)),
    ...jobs.filter((job) => isClosed(job) && job.isUnpaid),
  ];
  const isLate = (job: MemberJob) =>
    !isClosed(job) && job.scheduledStart !== null && Date.parse(job.scheduledStart) < Date.now();
  const badgeOf = (job: MemberJob) => {
    if (isLate(job)) return <Badge palette={palette} label={t('team.detail.pastDue')} tone="danger" />;
    return job.isUnpaid ? <Badge palette={palette} label={t('team.detail.unpaid')} tone="danger" /> : null;
  };
  return (
    <Card palette={palette} title={t('team.detail.assignedJobs')} rows>
      <PartOfList palette={palette} items={shown} isUrgent={(job) => job.isUnpaid || isLate(job)}>
        {(job, isLast) => (
          <ListRow
            key={job.id}
            palette={palette}
            title={job.title}
            subtitle={job.customerName}
            meta={job.scheduledStart && formatDay(zonedDateOf(job.scheduledStart, zone))}
            trailing={badgeOf(job)}
            last={isLast}
            onPress={() => router.navigate(`/job/${job.id}`)}
          />
        )}
      </PartOfList>
      {shown.length === 0 && (
        <Text style={[type.body, { padding: spacing.lg, color: palette.mutedForeground }]}>
          {t('team.detail.noJobsAssigned')}
        </Text>
      )}
    </Card>
  );
}
