import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { toLocalDateTime } from '@/features/jobs/booking/local-date-time';
import { type Start, StartPicker, UNPLANNED } from '@/features/planning/start-picker';
import { type CustomerChoice, CustomerPicker } from '@/features/sales/customer-picker';
import { customerNameFromEmail, JOB_TITLE_LIMIT, jobDescriptionFromEmail, jobTitleFromEmail } from '@/rules';
import {
  Card,
  Chips,
  type Edits,
  Field,
  FormScreen,
  type Palette,
  PermittedScreen,
  SubmitFooter,
  SwitchRow,
  useEdits,
  useSubmit,
} from '@/ui';
import { MailPage } from './mail-page';
import { type EmailJobRequest, useCreateJobFromEmail } from './mail-writes';
import type { MailMessage } from './mailbox';

/** Makes a job of what a customer has written, and a customer of whoever wrote it. */
export function EmailToJobScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('mobile.emailJob.title')}
      permission="jobs:write"
      refusal={t('mobile.newJob.noPermission')}
    >
      <PermittedScreen permission="customers:read" refusal={t('mobile.mailboxList.noPermission')}>
        <MailPage>{(message, palette) => <JobForm palette={palette} message={message} />}</MailPage>
      </PermittedScreen>
    </PermittedScreen>
  );
}

interface JobFields {
  mode: EmailJobRequest['customerMode'];
  customer: CustomerChoice | null;
  name: string;
  email: string;
  phone: string;
  street: string;
  town: string;
  postcode: string;
  title: string;
  description: string;
  start: Start;
  notify: boolean;
}

function JobForm({ palette, message }: { palette: Palette; message: MailMessage }) {
  const t = useT();
  const router = useRouter();
  const mayAddCustomers = useMay('customers:write');
  const onFile = t('mobile.emailJob.onFile');
  // Once the job is made the e-mail names it and its customer, and the form closes as it was.
  const [asked, setAsked] = useState(message);
  if (message !== asked && message.jobId === null) setAsked(message);
  const create = useSubmit(useCreateJobFromEmail(message.id), {
    label: t('automations.actions.create_job_from_estimate.label'),
    leave: ({ jobId }) => router.replace(`/job/${jobId}`),
    done: ({ alreadyConverted }) =>
      alreadyConverted
        ? {
            title: t('mobile.emailJob.alreadyAJob'),
            description: t('mobile.emailJob.raceLost'),
            variant: 'warning',
          }
        : { title: t('jobs.createdSuccess'), variant: 'success' },
  });
  const form = useEdits(guessFields(asked, mayAddCustomers, onFile), create, { start: ({ day }) => day });
  const { start, notify } = form.fields;
  return (
    <FormScreen
      palette={palette}
      footer={<SubmitFooter palette={palette} submit={create} input={toRequest(form.fields)} />}
    >
      <CustomerCard palette={palette} form={form} mayAdd={mayAddCustomers} />
      <Card palette={palette} title={t('mobile.emailJob.theJob')}>
        <Field
          {...form.text('title')}
          palette={palette}
          label={t('jobs.table.title')}
          hint={t('mobile.emailJob.fromSubject')}
          maxLength={JOB_TITLE_LIMIT}
        />
        <Field
          {...form.text('description')}
          palette={palette}
          label={t('mobile.emailJob.whatTheySaid')}
          hint={t('mobile.emailJob.theirWords')}
          multiline
          style={{ minHeight: 160 }}
        />
      </Card>
      <Card palette={palette} title={t('automations.builder.when')}>
        <StartPicker
          palette={palette}
          start={start}
          hint={t('mobile.emailJob.unscheduledHint')}
          // There is no appointment to confirm without a time.
          onChange={(chosen) => form.edit({ start: chosen, notify: notify && startOf(chosen) !== null })}
        />
        {startOf(start) !== null && (
          <SwitchRow
            palette={palette}
            label={t('mobile.emailJob.confirmWithThem')}
            hint={t('mobile.emailJob.confirmHint')}
            value={notify}
            onChange={(on) => form.edit({ notify: on })}
          />
        )}
      </Card>
    </FormScreen>
  );
}

interface CustomerCardProps {
  palette: Palette;
  form: Edits<JobFields>;
  /** Whether the work may be for somebody who is not on file yet. */
  mayAdd: boolean;
}

function CustomerCard({ palette, form, mayAdd }: CustomerCardProps) {
  const t = useT();
  const { mode, customer } = form.fields;
  return (
    <Card palette={palette} title={t('mobile.emailJob.whoFor')}>
      {mayAdd && (
        <Chips
          palette={palette}
          label={t('common.lookup.kinds.customer')}
          options={[
            { key: 'existing', label: t('mobile.emailJob.alreadyOnFile') },
            { key: 'new', label: t('customers.dialog.newCustomer') },
          ]}
          value={mode}
          onChange={(key) => form.edit({ mode: key === 'new' ? 'new' : 'existing' })}
        />
      )}
      {mode === 'existing' ? (
        <CustomerPicker
          palette={palette}
          value={customer}
          onChange={(chosen) => form.edit({ customer: chosen })}
        />
      ) : (
        <>
          <Field
            {...form.text('name')}
            palette={palette}
            label={t('common.name')}
            hint={t('mobile.emailJob.guessedName')}
            autoCapitalize="words"
          />
          <Field
            {...form.text('email')}
            palette={palette}
            label={t('common.email')}
            keyboardType="email-address"
            autoCapitalize="none"
          />
          <Field
            {...form.text('phone')}
            palette={palette}
            label={t('common.phone')}
            keyboardType="phone-pad"
          />
          <Field {...form.text('street')} palette={palette} label={t('common.address')} />
          <Field {...form.text('town')} palette={palette} label={t('mobile.emailJob.town')} />
          <Field
            {...form.text('postcode')}
            palette={palette}
            label={t('mobile.emailJob.postcode')}
            autoCapitalize="characters"
          />
        </>
      )}
    </Card>
  );
}

/** What the e-mail tells of the job, for the member to correct. */
function guessFields(message: MailMessage, mayAddCustomers: boolean, onFile: string): JobFields {
  const { customerId, customerName, fromName, fromAddress, subject, body } = message;
  return {
    mode: customerId === null && mayAddCustomers ? 'new' : 'existing',
    customer: customerId === null ? null : { id: customerId, fullName: customerName ?? onFile },
    name: customerNameFromEmail(fromName, fromAddress),
    email: fromAddress,
    phone: '',
    street: '',
    town: '',
    postcode: '',
    title: jobTitleFromEmail(subject),
    description: jobDescriptionFromEmail(body),
    start: UNPLANNED,
    notify: false,
  };
}

const startOf = ({ day, minutes }: Start) => toLocalDateTime(day, minutes);

/** The form as the service takes it; null until it names the work and whom it is for. */
function toRequest(fields: JobFields): EmailJobRequest | null {
  const { mode, customer, notify, start } = fields;
  const [title, name] = [fields.title.trim(), fields.name.trim()];
  if (title === '' || (mode === 'new' ? name === '' : !customer)) return null;
  return {
    customerMode: mode,
    customerId: customer?.id,
    newFullName: name,
    newEmail: fields.email.trim(),
    newPhone: fields.phone.trim(),
    line1: fields.street.trim(),
    city: fields.town.trim(),
    postalCode: fields.postcode.trim(),
    title,
    description: fields.description,
    scheduledStart: startOf(start) ?? undefined,
    notifyCustomer: notify,
  };
}
