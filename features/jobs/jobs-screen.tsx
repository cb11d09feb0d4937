import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { useClockedIn } from '@/features/planning/clocked-in';
import { ListPage, PermittedScreen, useListView, usePalette, useToday } from '@/ui';
import { EVERY_STAGE } from './find-jobs';
import { JOB_SORTS, usePagedJobs } from './job-list';
import { JobRow } from './job-row';
import { resolveStage, stageLabels, useWorkflowStages } from './stages/workflow-stages';

/** The jobs tab: the member's own jobs and, for those who hand out the work, everybody's. */
export const JobsScreen = () => (
  <PermittedScreen permission="jobs:read">
    <Jobs />
  </PermittedScreen>
);

function Jobs() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const today = useToday();
  const canWrite = useMay('jobs:write');
  const canAssign = useMay('jobs:assign');

  const view = useListView('soonest');
  const [mineOnly, setMineOnly] = useState(true);
  const [stage, setStage] = useState<string>(EVERY_STAGE);
  const teamMemberId = useMyTeamMemberId();
  const jobs = usePagedJobs({ mineOnly, teamMemberId, search: view.search, stage, sort: view.sort });
  const { data: stages } = useWorkflowStages();
  const clockedIn = useClockedIn();

  const stageFilter = {
    label: t('jobs.stageLabel'),
    value: stage,
    options: [
      { value: EVERY_STAGE, label: t('mobile.jobList.everyStage') },
      ...Array.from(stageLabels(stages), ([value, label]) => ({ value, label })),
    ],
    neutral: EVERY_STAGE,
    onChange: setStage,
  };
  const whose = {
    label: t(mineOnly ? 'mobile.jobTime.mine' : 'accounting.expenses.allEmployees'),
    active: mineOnly,
    onPress: () => setMineOnly(!mineOnly),
  };
  return (
    <ListPage
      palette={palette}
      view={view}
      read={jobs}
      row={(job, isLast) => (
        <JobRow
          palette={palette}
          job={job}
          stage={resolveStage(stages, job.tradeConfigId, job.workflowStageKey)}
          clockedIn={clockedIn?.jobId === job.id}
          today={today}
          last={isLast}
          onPress={() => router.navigate(`/job/${job.id}`)}
        />
      )}
      searchPlaceholder={t('mobile.jobs.searchPlaceholder')}
      sorts={JOB_SORTS}
      // Also until the stages are known: it would push the next pill away.
      filters={!stages || stageFilter.options.length > 2 ? [stageFilter] : []}
      toggles={canAssign ? [whose] : []}
      countOne="mobile.jobs.countOne"
      countMany="mobile.jobs.countMany"
      couldNotLoad={t('mobile.jobs.couldNotLoad')}
      noMatch={t('mobile.jobList.noMatchHint')}
      empty={{
        title: t(mineOnly ? 'mobile.jobList.nothingAssigned' : 'mobile.jobList.empty'),
        body: t(mineOnly ? 'mobile.jobList.nothingAssignedHint' : 'mobile.jobList.emptyHint'),
        further: mineOnly &&
          canAssign && { label: t('accounting.expenses.allEmployees'), onPress: () => setMineOnly(false) },
      }}
      add={
        canWrite && {
          href: '/job/new',
          label: t('customers.detail.newJob'),
          invitation: t('mobile.jobs.bookAJob'),
        }
      }
    />
  );
}
