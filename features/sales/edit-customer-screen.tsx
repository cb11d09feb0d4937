import { useT } from '@/data/translation';
import {
  type EditFormProps,
  EditPage,
  FormScreen,
  SubmitFooter,
  useEdits,
  useSubmit,
  useWayBack,
} from '@/ui';
import { CustomerFields, customerFields, customerInput } from './customer-fields';
import { type CustomerDetail, customerRecord, useUpdateCustomer } from './customer-record';

export function EditCustomerScreen() {
  const t = useT();
  return (
    <EditPage
      title={t('mobile.customerEdit.title')}
      permission="customers:write"
      refusal={t('mobile.customerEdit.noPermission')}
      record={customerRecord}
      couldNotLoad={t('mobile.customer.couldNotLoad')}
      missing={{ title: t('mobile.customer.notHere'), body: t('mobile.customerEdit.maybeDeleted') }}
      form={CustomerForm}
    />
  );
}

function CustomerForm({ palette, record: customer }: EditFormProps<CustomerDetail>) {
  const t = useT();
  const goBack = useWayBack(`/customer/${customer.id}`);
  const save = useSubmit(useUpdateCustomer(customer.id), {
    label: t('jobs.saveChanges'),
    leave: goBack,
    done: (_answer, { fullName }) => ({
      title: t('mobile.customerEdit.updated'),
      description: fullName,
      variant: 'success',
    }),
  });
  const form = useEdits(customerFields(customer), save);
  return (
    <FormScreen
      palette={palette}
      footer={<SubmitFooter palette={palette} submit={save} input={customerInput(form.fields)} />}
    >
      <CustomerFields palette={palette} form={form} />
    </FormScreen>
  );
}
