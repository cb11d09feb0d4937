import { Text } from 'react-native';
import { useBusinessClock } from '@/data/business-settings';
import { readProblem } from '@/data/reading/read-problem';
import { inEnglish, useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { useCustomerProperties } from '@/features/sales/customers';
import {
  Card,
  FormScreen,
  type Palette,
  ReadPage,
  RecordScreen,
  SubmitFooter,
  TickRow,
  type,
  useEdits,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { type JobDetail, useJobDetail, useUpdateJob } from '../job-detail';
import { scheduleText } from '../job-facts';
import { fieldsOf, toJobForm } from './job-fields';
import { SchedulePicker } from './schedule-picker';
import { SiteCard } from './site-card';
import { WorkCard } from './work-card';

/** Changes what was booked: the work, the place and the time. */
export function EditJobScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('mobile.jobEdit.title')}
      permission="jobs:write"
      refusal={t('mobile.jobEdit.noPermission')}
      page={EditJob}
    />
  );
}

function EditJob({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const job = useJobDetail(id);
  const clock = useBusinessClock();
  const couldNotLoad = t('mobile.job.couldNotOpen');
  return (
    <ReadPage
      palette={palette}
      read={job}
      couldNotLoad={couldNotLoad}
      missing={{ body: t('mobile.gone.job') }}
    >
      {(stored) => (
        <ReadPage palette={palette} read={clock} couldNotLoad={couldNotLoad}>
          {(zone) => <EditJobForm palette={palette} job={stored} businessZone={zone} />}
        </ReadPage>
      )}
    </ReadPage>
  );
}

interface EditJobFormProps {
  job: JobDetail;
  businessZone: string;
  palette: Palette;
}

function EditJobForm({ job, businessZone, palette }: EditJobFormProps) {
  const t = useT();
  const goBack = useWayBack(`/job/${job.id}`);
  const canAssign = useMay('jobs:assign');
  const names = job.assignedNames.join(', ');
  const sites = useCustomerProperties(job.customer?.id);
  const save = useSubmit(useUpdateJob(job.id), {
    label: t('jobs.saveChanges'),
    leave: goBack,
    done: ({ warning }, saved) =>
      warning
        ? { title: t('mobile.jobEdit.savedWithClash'), description: warning, variant: 'warning' }
        : { title: t('mobile.jobEdit.updated'), description: saved.title },
  });
  const form = useEdits(fieldsOf(job, businessZone), save, { slot: ({ day }) => day });
  const { title, slot, isArrivalWindow, propertyId } = form.fields;

  const input = toJobForm(form.fields, job.assignedIds, businessZone);
  // A wall time shows as it is on any phone's clocks.
  const plan = { scheduledStart: input.scheduledStartLocal, scheduledEnd: input.scheduledEndLocal };

  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          submit={save}
          input={title.trim() === '' ? null : input}
          problem={readProblem(sites)}
        />
      }
    >
      <WorkCard palette={palette} form={form} />
      {sites.data && sites.data.length > 1 && (
        <SiteCard
          palette={palette}
          sites={sites.data}
          value={propertyId}
          onChange={(chosen) => form.edit({ propertyId: chosen })}
        />
      )}
      <Card palette={palette} title={t('automations.builder.when')}>
        <Text aria-live="polite" style={[type.body, { color: palette.foreground }]}>
          {scheduleText(plan, t)}
        </Text>
        <SchedulePicker palette={palette} slot={slot} onChange={(chosen) => form.edit({ slot: chosen })} />
        {slot.minutes !== null && (
          <TickRow
            palette={palette}
            label={t('mobile.jobEdit.tellWindow')}
            detail={t('mobile.jobEdit.windowHint')}
            ticked={isArrivalWindow}
            onPress={() => form.edit({ isArrivalWindow: !isArrivalWindow })}
          />
        )}
      </Card>
      {!canAssign && job.assignedNames.length > 0 && (
        <Card palette={palette} title={t('mobile.jobEdit.assigned')}>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {inEnglish(
              `${names} — your role does not let you change who is on a job, so this stays as it is.`,
              names,
            )}
          </Text>
        </Card>
      )}
    </FormScreen>
  );
}
