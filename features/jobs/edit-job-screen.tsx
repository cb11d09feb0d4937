import { Stack, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { Text } from 'react-native';
import { readProblem } from '@/data/read-problem';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useBusinessClock } from '@/features/sales/business-settings';
import { useCustomerProperties } from '@/features/sales/customers';
import { useSubmit } from '@/features/use-submit';
import { useWayBack } from '@/shell/way-back';
import {
  Button,
  Card,
  describeError,
  FormScreen,
  Loading,
  Notice,
  NotYourJob,
  type Palette,
  Screen,
  SubmitFooter,
  TickRow,
  type,
  usePalette,
} from '@/ui';
import { isGone, type JobDetail, useJobDetail, useUpdateJob } from './job-detail';
import { scheduleText } from './job-facts';
import { fieldsOf, type JobFields, type Slot, toJobForm } from './job-fields';
import { SchedulePicker } from './schedule-picker';
import { SiteCard } from './site-card';
import { WorkCard } from './work-card';

/** Changes what was booked: the work, the place and the time. */
export function EditJobScreen() {
  const palette = usePalette();
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { membership } = useSession();
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('mobile.jobEdit.title') }} />
      {membership?.permissions.includes('jobs:write') ? (
        <BookedJob key={id} palette={palette} id={id} />
      ) : (
        <NotYourJob palette={palette} why={t('mobile.jobEdit.noPermission')} />
      )}
    </>
  );
}

/** The form, once everything that it shows is known. */
function BookedJob({ id, palette }: { id: string; palette: Palette }) {
  const t = useT();
  const job = useJobDetail(id);
  const clock = useBusinessClock();

  const jobProblem = readProblem(job);
  if (job.data && clock.zone && !isGone(jobProblem)) {
    return <EditJobForm palette={palette} job={job.data} businessZone={clock.zone} />;
  }
  const problem = jobProblem ?? clock.problem;
  const retry = () => {
    void job.refetch();
    clock.retry();
  };
  return (
    <Screen palette={palette} centred>
      {problem ? (
        <Notice palette={palette} title={t('mobile.job.couldNotOpen')} body={describeError(problem)}>
          {!isGone(problem) && (
            <Button palette={palette} label={t('common.errorPage.retry')} onPress={retry} />
          )}
        </Notice>
      ) : (
        <Loading palette={palette} />
      )}
    </Screen>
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
  const canAssign = useSession().membership?.permissions.includes('jobs:assign');
  const sites = useCustomerProperties(job.customer?.id);
  const update = useUpdateJob(job.id);

  // The whole form is sent: what the member leaves alone stays as colleagues have it, not as it once was.
  const [changes, setChanges] = useState<Partial<JobFields>>({});
  const fields = { ...fieldsOf(job, businessZone), ...changes };
  const { title, details, slot, isArrivalWindow, propertyId } = fields;
  const change = (changed: Partial<JobFields>) => setChanges((earlier) => ({ ...earlier, ...changed }));
  const changeSlot = (changed: Partial<Slot>) => change({ slot: { ...slot, ...changed } });

  const form = toJobForm(fields, job.assignedIds, businessZone);
  // A wall time shows as it is on any phone's clocks.
  const plan = { scheduledStart: form.scheduledStartLocal, scheduledEnd: form.scheduledEndLocal };

  const label = t('jobs.saveChanges');
  const save = useSubmit({
    label,
    write: update.mutateAsync,
    leave: goBack,
    done: ({ warning }, saved) =>
      warning
        ? { title: t('mobile.jobEdit.savedWithClash'), description: warning, variant: 'warning' }
        : { title: t('mobile.jobEdit.updated'), description: saved.title },
  });

  const problem = update.error ?? readProblem(sites);
  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          problem={problem}
          label={label}
          busy={update.isPending}
          disabled={title.trim() === ''}
          onPress={() => save(form)}
        />
      }
    >
      <WorkCard
        palette={palette}
        title={title}
        onTitleChange={(typed) => change({ title: typed })}
        details={details}
        onDetailsChange={(typed) => change({ details: typed })}
      />
      {sites.data && sites.data.length > 1 && (
        <SiteCard
          palette={palette}
          sites={sites.data}
          value={propertyId}
          onChange={(chosen) => change({ propertyId: chosen })}
        />
      )}
      <Card palette={palette} title={t('automations.builder.when')}>
        <Text aria-live="polite" style={[type.body, { color: palette.foreground }]}>
          {scheduleText(plan, t)}
        </Text>
        <SchedulePicker
          palette={palette}
          showRecurrence={false}
          day={slot.day}
          onDayChange={(day) => changeSlot(day === null ? { day, minutes: null } : { day })}
          minutes={slot.minutes}
          onMinutesChange={(minutes) => changeSlot({ minutes })}
          durationMinutes={slot.durationMinutes}
          onDurationChange={(durationMinutes) => changeSlot({ durationMinutes })}
        />
        {slot.minutes !== null && (
          <TickRow
            palette={palette}
            label={t('mobile.jobEdit.tellWindow')}
            detail={t('mobile.jobEdit.windowHint')}
            ticked={isArrivalWindow}
            onPress={() => change({ isArrivalWindow: !isArrivalWindow })}
          />
        )}
      </Card>
      {!canAssign && job.assignedNames.length > 0 && (
        <Card palette={palette} title={t('mobile.jobEdit.assigned')}>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {`${job.assignedNames.join(', ')} — your role does not let you change who is on a job, so this stays as it is.`}
          </Text>
        </Card>
      )}
    </FormScreen>
  );
}
