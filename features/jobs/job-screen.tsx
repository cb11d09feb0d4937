import { Stack, useLocalSearchParams } from 'expo-router';
import type { ComponentType } from 'react';
import { Text, View } from 'react-native';
import { readProblem } from '@/data/read-problem';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { ClockControl } from '@/features/planning/clock-control';
import { HeaderButton } from '@/shell/header-tools';
import {
  Button,
  describeError,
  ErrorText,
  headingLevel,
  Loading,
  Notice,
  type Palette,
  Screen,
  spacing,
  touch,
  type,
  usePalette,
} from '@/ui';
import { JobAssignees } from './assignees';
import { ContactActions } from './contact-actions';
import { isGone, type JobDetail, useJobDetail } from './job-detail';
import { addressLines, destinationOf, scheduleText } from './job-facts';
import { type JobListItem, useListedJob } from './job-list';
import { DeleteJob, MoreAboutJob, SendToCustomer } from './job-office';
import { JobNotes } from './notes-section';
import { useFieldReveal } from './reveal-field';
import { Section } from './section';
import { StageChip } from './stage-chip';
import { StagePicker } from './stage-picker';
import { resolveStage, useWorkflowStages } from './workflow-stages';

/** Everything that a member does on one job. */
export function JobDetailScreen() {
  const palette = usePalette();
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  const permissions = useSession().membership?.permissions ?? [];
  const detail = useJobDetail(id);
  const listed = useListedJob(id);

  const problem = readProblem(detail);
  // What the phone knows of the job stays in sight, unless the service says that there is no such job.
  const job = isGone(problem) ? undefined : (detail.data ?? listed);
  return (
    <>
      <Stack.Screen
        options={{
          headerShown: true,
          title: job?.number ? `Job #${job.number}` : t('common.lookup.kinds.job'),
          headerRight: () =>
            job &&
            permissions.includes('jobs:write') && (
              <HeaderButton
                icon="create-outline"
                label={t('mobile.job.editJob')}
                href={`/job/edit/${id}`}
                color={palette.foreground}
              />
            ),
        }}
      />
      {job ? (
        <JobPage
          palette={palette}
          job={job}
          record={detail.data}
          problem={problem}
          permissions={permissions}
        />
      ) : (
        <Screen palette={palette} centred>
          {problem ? (
            <NoJob palette={palette} problem={problem} onRetry={() => void detail.refetch()} />
          ) : (
            <Loading palette={palette} />
          )}
        </Screen>
      )}
    </>
  );
}

interface NoJobProps {
  palette: Palette;
  problem: Error;
  onRetry: () => void;
}

function NoJob({ palette, problem, onRetry }: NoJobProps) {
  const t = useT();
  return (
    <Notice palette={palette} title={t('mobile.job.couldNotOpen')} body={describeError(problem)}>
      {!isGone(problem) && <Button palette={palette} label={t('common.errorPage.retry')} onPress={onRetry} />}
    </Notice>
  );
}

interface JobSectionProps {
  jobId: string;
  job: JobDetail | undefined;
  canWrite: boolean;
  palette: Palette;
}

/** What is recorded on site, in the order of the page; a section without a component shows nothing yet. */
const SECTIONS: { name: string; Content?: ComponentType<JobSectionProps> }[] = [
  { name: 'assignees', Content: JobAssignees },
  { name: 'checklists' },
  { name: 'photos' },
  { name: 'attachments' },
  { name: 'safety forms' },
  { name: 'equipment' },
  { name: 'items used' },
  { name: 'expenses' },
  { name: 'signatures' },
  { name: 'notes', Content: JobNotes },
];

interface JobPageProps {
  palette: Palette;
  job: JobDetail | JobListItem;
  /** The whole record; absent while only a list has told of the job. */
  record: JobDetail | undefined;
  problem: Error | null;
  permissions: readonly string[];
}

function JobPage({ palette, job, record, problem, permissions }: JobPageProps) {
  const t = useT();
  const { data: workflows } = useWorkflowStages();
  const scrolling = useFieldReveal();
  const canWrite = permissions.includes('jobs:write');
  const { id, tradeConfigId, workflowStageKey } = job;
  const phone = record?.customer?.phone;
  const address = addressLines(record?.property);
  const text = [type.body, { color: palette.foreground }];

  return (
    <Screen palette={palette} scroll {...scrolling}>
      <View style={{ gap: spacing.sm }}>
        <Text {...headingLevel(2)} style={[type.title, { color: palette.foreground }]}>
          {job.title}
        </Text>
        <View style={{ flexDirection: 'row' }}>
          <StageChip
            palette={palette}
            stage={resolveStage(workflows, tradeConfigId, workflowStageKey)}
            fallbackKey={workflowStageKey}
          />
        </View>
      </View>
      <ContactActions palette={palette} phone={phone} destination={destinationOf(record?.property)} />
      <StagePicker
        palette={palette}
        jobId={id}
        tradeConfigId={tradeConfigId}
        currentKey={workflowStageKey}
        canWrite={canWrite}
      />
      <ClockControl palette={palette} jobId={id} />
      <Section palette={palette} title={t('jobs.addDialog.sections.when')}>
        <Text style={text}>{scheduleText(job, t)}</Text>
      </Section>
      <Section palette={palette} title={t('jobs.table.customer')}>
        <View>
          <Text style={text}>{customerNameOf(job) ?? t('team.unknownMember')}</Text>
          {phone ? <Text style={[type.body, { color: palette.mutedForeground }]}>{phone}</Text> : null}
        </View>
      </Section>
      {address.length > 0 && (
        <Section palette={palette} title={t('common.address')}>
          <Text style={text}>{address.join('\n')}</Text>
        </Section>
      )}
      {record?.description ? (
        <Section palette={palette} title={t('jobs.detail.descriptionLabel')}>
          <Text style={text}>{record.description}</Text>
        </Section>
      ) : null}
      {!record && !problem && (
        <View style={{ height: touch.min }}>
          <Loading palette={palette} />
        </View>
      )}
      {!record && <ErrorText palette={palette} message={problem && describeError(problem)} />}
      {SECTIONS.map(
        ({ name, Content }) =>
          Content && <Content key={name} palette={palette} jobId={id} job={record} canWrite={canWrite} />,
      )}
      {record && canWrite && (
        <>
          <SendToCustomer palette={palette} job={record} />
          <MoreAboutJob palette={palette} job={record} permissions={permissions} />
          <DeleteJob palette={palette} job={record} />
        </>
      )}
    </Screen>
  );
}

const customerNameOf = (job: JobDetail | JobListItem) =>
  'customer' in job ? job.customer?.fullName : job.customerName;
