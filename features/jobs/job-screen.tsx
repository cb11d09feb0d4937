import type { ComponentType } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { ClockControl } from '@/features/planning/clock-control';
import { ContactAction } from '@/features/sales/contact-action';
import {
  ActionRow,
  ApartFromRecord,
  headingLevel,
  OnceDrawn,
  type Palette,
  ReadPage,
  RecordHeader,
  RecordScreen,
  Screen,
  Section,
  StillReading,
  type Submit,
  spacing,
  type,
  useFieldReveal,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { JobAssignees } from './assignees';
import { JobAttachments } from './attachments/attachments-section';
import { JobEquipment } from './equipment/equipment-section';
import { JobExpenses } from './expenses/expenses-section';
import { JobChecklists } from './forms/checklists-section';
import { JobSafetyForms } from './forms/safety-forms-section';
import { type JobDetail, useDeleteJob, useJobDetail } from './job-detail';
import { addressLines, destinationOf, scheduleText } from './job-facts';
import { JobGone } from './job-gone';
import { type JobListItem, useListedJob } from './job-list';
import { DeleteJob, MoreAboutJob, SendToCustomer } from './job-office';
import { JobNotes } from './notes/notes-section';
import { JobPhotos } from './photos/photos-section';
import { JobSignatures } from './signing/signatures-section';
import { useArrivedStage } from './stages/stage-change';
import { StageChip } from './stages/stage-chip';
import { StagePicker } from './stages/stage-picker';
import { resolveStage, useWorkflowStages } from './stages/workflow-stages';
import { JobUsage } from './usage/usage-section';

/** Everything that a member does on one job. */
export function JobDetailScreen() {
  const t = useT();
  return <RecordScreen title={t('common.lookup.kinds.job')} permission="jobs:read" page={Job} />;
}

function Job({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const canWrite = useMay('jobs:write');
  const detail = useJobDetail(id);
  const listed = useListedJob(id);
  const goBack = useWayBack('/jobs');
  // The page may learn that the job is gone, and hide the button, before the answer comes.
  const remove = useSubmit(useDeleteJob(id), {
    label: t('jobs.deleteJob'),
    leave: goBack,
    done: (answer) => ({ title: t('mobile.job.deleted'), description: answer?.title }),
  });

  const job: JobDetail | JobListItem | null | undefined = detail.data === undefined ? listed : detail.data;
  return (
    <>
      <RecordHeader
        title={
          job?.number ? t('mobile.invoice.jobNumber', { number: job.number }) : t('common.lookup.kinds.job')
        }
        edit={job && canWrite && { label: t('mobile.job.editJob'), href: `/job/edit/${id}` }}
      />
      {job === null ? (
        <JobGone palette={palette} jobId={id} />
      ) : (
        <ReadPage
          palette={palette}
          read={{ ...detail, data: job }}
          couldNotLoad={t('mobile.job.couldNotOpen')}
        >
          {(known) => (
            <JobPage palette={palette} job={known} detail={detail} canWrite={canWrite} remove={remove} />
          )}
        </ReadPage>
      )}
    </>
  );
}

interface JobSectionProps {
  jobId: string;
  job: JobDetail | undefined;
  canWrite: boolean;
  palette: Palette;
}

/** What is recorded on site, in the order of the page. */
const SECTIONS: { name: string; Content: ComponentType<JobSectionProps> }[] = [
  { name: 'checklists', Content: JobChecklists },
  { name: 'photos', Content: JobPhotos },
  { name: 'attachments', Content: JobAttachments },
  { name: 'safety forms', Content: JobSafetyForms },
  { name: 'equipment', Content: JobEquipment },
  { name: 'items used', Content: JobUsage },
  { name: 'expenses', Content: JobExpenses },
  { name: 'signatures', Content: JobSignatures },
  { name: 'notes', Content: JobNotes },
];

interface JobPageProps {
  palette: Palette;
  /** As far as it is known: from its record, or until that has been read from a list. */
  job: JobDetail | JobListItem;
  detail: ReturnType<typeof useJobDetail>;
  canWrite: boolean;
  remove: Submit<void>;
}

function JobPage({ palette, job, detail, canWrite, remove }: JobPageProps) {
  const t = useT();
  const { data: workflows } = useWorkflowStages();
  const scrolling = useFieldReveal();
  const record = detail.data ?? undefined;
  const { id, tradeConfigId } = job;
  const stageKey = useArrivedStage(id) ?? job.workflowStageKey;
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
            stage={resolveStage(workflows, tradeConfigId, stageKey)}
            fallbackKey={stageKey}
          />
        </View>
      </View>
      <ActionRow>
        <ContactAction palette={palette} way="call" to={phone} />
        <ContactAction palette={palette} way="text" to={phone} label={t('mobile.job.message')} />
        <ContactAction palette={palette} way="navigateTo" to={destinationOf(record?.property)} />
      </ActionRow>
      <StagePicker
        palette={palette}
        jobId={id}
        tradeConfigId={tradeConfigId}
        currentKey={stageKey}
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
      <StillReading palette={palette} read={detail} />
      <OnceDrawn>
        <JobAssignees palette={palette} job={record} />
        <ApartFromRecord>
          {SECTIONS.map(({ name, Content }) => (
            <Content key={name} palette={palette} jobId={id} job={record} canWrite={canWrite} />
          ))}
        </ApartFromRecord>
        {record && canWrite && (
          <>
            <SendToCustomer palette={palette} job={record} />
            <MoreAboutJob palette={palette} job={record} />
            <DeleteJob palette={palette} remove={remove} />
          </>
        )}
      </OnceDrawn>
    </Screen>
  );
}

const customerNameOf = (job: JobDetail | JobListItem) =>
  'customer' in job ? job.customer?.fullName : job.customerName;
