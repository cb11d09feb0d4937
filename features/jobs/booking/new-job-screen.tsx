import { useBusinessTimezone } from '@/data/business-settings';
import { readProblem } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import { type CustomerChoice, CustomerPicker } from '@/features/sales/customer-picker';
import { useCustomerProperties } from '@/features/sales/customers';
import {
  Card,
  FormScreen,
  PermittedScreen,
  SubmitFooter,
  useEdits,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { type Booking, useCreateJob } from '../job-list';
import { endOfSlot, type Slot, toLocalDateTime } from './local-date-time';
import { NO_REPEAT, type Repeat, SchedulePicker } from './schedule-picker';
import { SiteCard } from './site-card';
import { WorkCard } from './work-card';

/** Books a job, or a series of them, for one of the business's customers. */
export function NewJobScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('jobs.addDialog.newJob')}
      permission="jobs:write"
      refusal={t('mobile.newJob.noPermission')}
    >
      <BookingForm />
    </PermittedScreen>
  );
}

interface BookingFields {
  customer: CustomerChoice | null;
  propertyId: string | undefined;
  title: string;
  details: string;
  slot: Slot;
  repeat: Repeat;
}

const NOTHING_YET: BookingFields = {
  customer: null,
  propertyId: undefined,
  title: '',
  details: '',
  slot: { day: null, minutes: null, durationMinutes: 60 },
  repeat: NO_REPEAT,
};

function BookingForm() {
  const palette = usePalette();
  const t = useT();
  const goBack = useWayBack('/jobs');
  const timezone = useBusinessTimezone();
  const book = useSubmit(useCreateJob(), {
    label: t('mobile.newJob.book'),
    leave: goBack,
    done: ({ created }, { title }) => ({
      title:
        created > 1 ? t('mobile.newJob.bookedVisits', { count: created }) : t('activity.kind.job_created'),
      description: title,
      variant: 'success',
    }),
  });
  const form = useEdits(NOTHING_YET, book, { slot: ({ day }) => day });
  const { customer, propertyId, slot, repeat } = form.fields;

  const sites = useCustomerProperties(customer?.id);
  const mustChooseSite = (sites.data?.length ?? 0) > 1;
  // Without its sites a customer would count as having one at most, and the job could lack its address.
  const siteIsClear = !sites.isPending && (!mustChooseSite || propertyId !== undefined);
  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          submit={book}
          input={siteIsClear ? toBooking(form.fields, timezone) : null}
          problem={readProblem(sites)}
        />
      }
    >
      <Card palette={palette} title={t('common.lookup.kinds.customer')}>
        <CustomerPicker
          palette={palette}
          value={customer}
          onChange={(chosen) => form.edit({ customer: chosen, propertyId: undefined })}
        />
      </Card>
      {mustChooseSite && (
        <SiteCard
          palette={palette}
          sites={sites.data ?? []}
          value={propertyId}
          onChange={(chosen) => form.edit({ propertyId: chosen })}
        />
      )}
      <WorkCard palette={palette} form={form} />
      <Card palette={palette} title={t('automations.builder.when')}>
        <SchedulePicker
          palette={palette}
          slot={slot}
          onChange={(chosen) => form.edit({ slot: chosen })}
          repeat={repeat}
          onRepeatChange={(chosen) => form.edit({ repeat: chosen })}
        />
      </Card>
    </FormScreen>
  );
}

/** The form as the service takes it; null until it names the customer and the work. */
function toBooking(fields: BookingFields, businessZone: string): Booking | null {
  const { customer, propertyId, slot, repeat } = fields;
  const title = fields.title.trim();
  if (!customer || title === '') return null;
  const { day, minutes, durationMinutes } = slot;
  const start = toLocalDateTime(day, minutes);
  return {
    customerId: customer.id,
    title,
    description: fields.details.trim() || undefined,
    propertyId,
    ...(start && {
      scheduledStartLocal: start,
      scheduledEndLocal: endOfSlot(day, minutes, durationMinutes, businessZone) ?? undefined,
      ...(repeat.frequency && { recurrenceFrequency: repeat.frequency, recurrenceCount: repeat.count }),
    }),
  };
}
