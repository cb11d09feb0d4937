import { Stack } from 'expo-router';
import { useState } from 'react';
import { readProblem } from '@/data/read-problem';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useBusinessTimezone } from '@/features/sales/business-settings';
import { type CustomerChoice, CustomerPicker } from '@/features/sales/customer-picker';
import { useCustomerProperties } from '@/features/sales/customers';
import { useSubmit } from '@/features/use-submit';
import { useWayBack } from '@/shell/way-back';
import { Card, FormScreen, NotYourJob, type Palette, SubmitFooter, usePalette } from '@/ui';
import { useCreateJob } from './job-list';
import { endOfSlot, toLocalDateTime } from './local-date-time';
import { DEFAULT_RECURRENCE_COUNT, type Recurrence, SchedulePicker } from './schedule-picker';
import { SiteCard } from './site-card';
import { WorkCard } from './work-card';

/** Books a job, or a series of them, for one of the business's customers. */
export function NewJobScreen() {
  const palette = usePalette();
  const t = useT();
  const { membership } = useSession();
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('jobs.addDialog.newJob') }} />
      {membership?.permissions.includes('jobs:write') ? (
        <BookingForm palette={palette} />
      ) : (
        <NotYourJob palette={palette} why={t('mobile.newJob.noPermission')} />
      )}
    </>
  );
}

function BookingForm({ palette }: { palette: Palette }) {
  const t = useT();
  const goBack = useWayBack('/jobs');
  const timezone = useBusinessTimezone();
  const createJob = useCreateJob();

  const [customer, setCustomer] = useState<CustomerChoice | null>(null);
  const [propertyId, setPropertyId] = useState<string>();
  const [title, setTitle] = useState('');
  const [details, setDetails] = useState('');
  const [day, setDay] = useState<string | null>(null);
  const [minutes, setMinutes] = useState<number | null>(null);
  const [durationMinutes, setDurationMinutes] = useState(60);
  const [recurrence, setRecurrence] = useState<Recurrence>('');
  const [recurrenceCount, setRecurrenceCount] = useState(DEFAULT_RECURRENCE_COUNT);

  const sites = useCustomerProperties(customer?.id);
  const mustChooseSite = (sites.data?.length ?? 0) > 1;
  // Without its sites a customer would count as having one at most, and the job could lack its address.
  const sitesKnown = !sites.isPending;
  const ready =
    customer !== null && title.trim() !== '' && sitesKnown && (!mustChooseSite || propertyId !== undefined);

  const label = t('mobile.newJob.book');
  const submit = useSubmit({
    label,
    write: createJob.mutateAsync,
    leave: goBack,
    done: ({ created }, booked) => ({
      title:
        created > 1 ? t('mobile.newJob.bookedVisits', { count: created }) : t('activity.kind.job_created'),
      description: booked.title,
      variant: 'success',
    }),
  });
  const book = () => {
    if (!customer) return;
    const start = toLocalDateTime(day, minutes);
    submit({
      customerId: customer.id,
      title: title.trim(),
      description: details.trim() || undefined,
      propertyId,
      ...(start && {
        scheduledStartLocal: start,
        scheduledEndLocal: endOfSlot(day, minutes, durationMinutes, timezone) ?? undefined,
        ...(recurrence && { recurrenceFrequency: recurrence, recurrenceCount }),
      }),
    });
  };

  const problem = createJob.error ?? readProblem(sites);
  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          problem={problem}
          label={label}
          busy={createJob.isPending}
          disabled={!ready}
          onPress={book}
        />
      }
    >
      <Card palette={palette} title={t('common.lookup.kinds.customer')}>
        <CustomerPicker
          palette={palette}
          value={customer}
          onChange={(chosen) => {
            setCustomer(chosen);
            setPropertyId(undefined);
          }}
        />
      </Card>
      {mustChooseSite && (
        <SiteCard palette={palette} sites={sites.data ?? []} value={propertyId} onChange={setPropertyId} />
      )}
      <WorkCard
        palette={palette}
        title={title}
        onTitleChange={setTitle}
        details={details}
        onDetailsChange={setDetails}
      />
      <Card palette={palette} title={t('automations.builder.when')}>
        <SchedulePicker
          palette={palette}
          day={day}
          onDayChange={(chosen) => {
            setDay(chosen);
            if (chosen === null) setMinutes(null);
          }}
          minutes={minutes}
          onMinutesChange={setMinutes}
          durationMinutes={durationMinutes}
          onDurationChange={setDurationMinutes}
          recurrence={recurrence}
          onRecurrenceChange={setRecurrence}
          recurrenceCount={recurrenceCount}
          onRecurrenceCountChange={setRecurrenceCount}
        />
      </Card>
    </FormScreen>
  );
}
