import { useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useClockedIn } from '@/features/planning/clocked-in';
import {
  Button,
  EmptyState,
  Fab,
  ListControls,
  PagedList,
  type Palette,
  TogglePill,
  useDebouncedSearch,
  usePalette,
} from '@/ui';
import { EVERY_STAGE } from './find-jobs';
import { JOB_SORTS, usePagedJobs } from './job-list';
import { JobRow } from './job-row';
import { useMyTeamMemberId } from './my-team-member';
import { useToday } from './today';
import { resolveStage, stageLabels, useWorkflowStages } from './workflow-stages';

/** The jobs tab: the member's own jobs and, for those who hand out the work, everybody's. */
export function JobsScreen() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const today = useToday();
  const permissions = useSession().membership?.permissions ?? [];
  const canWrite = permissions.includes('jobs:write');

  const [mineOnly, setMineOnly] = useState(true);
  const [search, setSearch] = useState('');
  const [stage, setStage] = useState<string>(EVERY_STAGE);
  const [sort, setSort] = useState<string>('soonest');
  const settledSearch = useDebouncedSearch(search).trim();

  const teamMemberId = useMyTeamMemberId();
  const { data: stages } = useWorkflowStages();
  const jobs = usePagedJobs({ mineOnly, teamMemberId, search: settledSearch, stage, sort });
  const clockedIn = useClockedIn();

  const bookJob = () => router.navigate('/job/new');

  const stageOptions = [
    { value: EVERY_STAGE, label: t('mobile.jobList.everyStage') },
    ...Array.from(stageLabels(stages), ([value, label]) => ({ value, label })),
  ];
  const stageFilter = {
    label: t('jobs.stageLabel'),
    value: stage,
    options: stageOptions,
    neutral: EVERY_STAGE,
    onChange: setStage,
  };
  const order = {
    label: t('mobile.priceBook.orderBy'),
    value: sort,
    options: JOB_SORTS.map(({ value, label }) => ({ value, label: t(label) })),
    onChange: setSort,
  };

  return (
    <View style={{ flex: 1, backgroundColor: palette.background }}>
      <ListControls
        palette={palette}
        search={search}
        onSearch={setSearch}
        placeholder={t('mobile.jobs.searchPlaceholder')}
        filters={stageOptions.length > 2 ? [stageFilter, order] : [order]}
      >
        {permissions.includes('jobs:assign') && (
          <TogglePill
            palette={palette}
            label={t(mineOnly ? 'mobile.jobTime.mine' : 'accounting.expenses.allEmployees')}
            active={mineOnly}
            onPress={() => setMineOnly(!mineOnly)}
          />
        )}
      </ListControls>
      <PagedList
        palette={palette}
        read={jobs}
        filter={[mineOnly, settledSearch, stage, sort].join()}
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
        countOne="mobile.jobs.countOne"
        countMany="mobile.jobs.countMany"
        couldNotLoad={t('mobile.jobs.couldNotLoad')}
        empty={
          <NoJobs
            palette={palette}
            filtered={settledSearch !== '' || stage !== EVERY_STAGE}
            mineOnly={mineOnly}
            onBook={canWrite ? bookJob : undefined}
          />
        }
        fab={canWrite}
      />
      {canWrite && <Fab palette={palette} label={t('customers.detail.newJob')} onPress={bookJob} />}
    </View>
  );
}

interface NoJobsProps {
  palette: Palette;
  filtered: boolean;
  mineOnly: boolean;
  /** Absent for a member who may not book. */
  onBook: (() => void) | undefined;
}

/** Why the list is empty. */
function NoJobs({ palette, filtered, mineOnly, onBook }: NoJobsProps) {
  const t = useT();
  if (filtered) {
    return (
      <EmptyState
        palette={palette}
        title={t('mobile.money.noMatch')}
        body={t('mobile.jobList.noMatchHint')}
      />
    );
  }
  return (
    <EmptyState
      palette={palette}
      title={t(mineOnly ? 'mobile.jobList.nothingAssigned' : 'mobile.jobList.empty')}
      body={t(mineOnly ? 'mobile.jobList.nothingAssignedHint' : 'mobile.jobList.emptyHint')}
      action={onBook && <Button palette={palette} label={t('mobile.jobs.bookAJob')} onPress={onBook} />}
    />
  );
}
