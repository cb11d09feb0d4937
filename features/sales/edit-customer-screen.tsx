import { useT } from '@/data/translation';
import {
  FormScreen,
  type Palette,
  ReadPage,
  RecordScreen,
  SubmitFooter,
  useEdits,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { CustomerFields, customerFields, customerInput } from './customer-fields';
import { type CustomerDetail, useCustomer, useUpdateCustomer } from './customer-record';

export function EditCustomerScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('mobile.customerEdit.title')}
      permission="customers:write"
      refusal={t('mobile.customerEdit.noPermission')}
      page={EditCustomer}
    />
  );
}

function EditCustomer({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  return (
    <ReadPage
      palette={palette}
      read={useCustomer(id)}
      couldNotLoad={t('mobile.customer.couldNotLoad')}
      missing={{ title: t('mobile.customer.notHere'), body: t('mobile.customerEdit.maybeDeleted') }}
    >
      {(customer) => <CustomerForm palette={palette} customer={customer} />}
    </ReadPage>
  );
}

function CustomerForm({ palette, customer }: { palette: Palette; customer: CustomerDetail }) {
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
      footer={<SubmitFooter replaces palette={palette} submit={save} input={customerInput(form.fields)} />}
    >
      <CustomerFields palette={palette} form={form} />
    </FormScreen>
  );
}
