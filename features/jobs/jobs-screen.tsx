import { useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { type ReadState, readProblem } from '@/data/read-problem';
import { useSession } from '@/data/session';
import { useSteadyRows } from '@/data/steady-rows';
import { useT } from '@/data/translation';
import { useClockedIn } from '@/features/planning/clocked-in';
import {
  Button,
  describeError,
  EmptyState,
  ErrorText,
  Fab,
  List,
  ListControls,
  ListFooter,
  Loading,
  type Palette,
  spacing,
  TogglePill,
  useDebouncedSearch,
  usePalette,
  usePullToRefresh,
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
  const items = useSteadyRows(jobs);
  const pull = usePullToRefresh(jobs);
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
      <List
        // Another list begins at its top.
        key={[mineOnly, settledSearch, stage, sort].join()}
        palette={palette}
        style={{ opacity: jobs.isLoading && items.length > 0 ? 0.6 : 1 }}
        fab={canWrite && items.length > 0}
        data={items}
        keyExtractor={(job) => job.id}
        renderItem={({ item: job, index }) => (
          <JobRow
            palette={palette}
            job={job}
            stage={resolveStage(stages, job.tradeConfigId, job.workflowStageKey)}
            clockedIn={clockedIn?.jobId === job.id}
            today={today}
            last={index === items.length - 1}
            onPress={() => router.navigate(`/job/${job.id}`)}
          />
        )}
        onEndReached={jobs.loadMore}
        {...pull}
        ListEmptyComponent={
          <NoJobs
            palette={palette}
            jobs={jobs}
            filtered={settledSearch !== '' || stage !== EVERY_STAGE}
            mineOnly={mineOnly}
            onBook={canWrite ? bookJob : undefined}
          />
        }
        ListFooterComponent={
          <>
            <ListFooter
              palette={palette}
              loading={jobs.isFetchingNextPage}
              count={items.length}
              exhausted={jobs.exhausted}
              countOne="mobile.jobs.countOne"
              countMany="mobile.jobs.countMany"
            />
            {jobs.error && items.length > 0 && (
              <View style={{ alignItems: 'center', padding: spacing.lg }}>
                <ErrorText palette={palette} message={describeError(jobs.error)} />
              </View>
            )}
          </>
        }
      />
      {canWrite && <Fab palette={palette} label={t('customers.detail.newJob')} onPress={bookJob} />}
    </View>
  );
}

interface NoJobsProps {
  palette: Palette;
  jobs: ReadState;
  filtered: boolean;
  mineOnly: boolean;
  /** Absent for a member who may not book. */
  onBook: (() => void) | undefined;
}

/** Why the list is empty, or still is. */
function NoJobs({ palette, jobs, filtered, mineOnly, onBook }: NoJobsProps) {
  const t = useT();
  const problem = readProblem(jobs);
  if (problem) {
    return (
      <EmptyState palette={palette} title={t('mobile.jobs.couldNotLoad')} body={describeError(problem)} />
    );
  }
  if (jobs.isPending) return <Loading palette={palette} />;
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
