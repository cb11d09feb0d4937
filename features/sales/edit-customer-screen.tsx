import { Stack, useLocalSearchParams } from 'expo-router';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useSubmit } from '@/features/use-submit';
import { useWayBack } from '@/shell/way-back';
import { MissingRecord, NotYourJob, type Palette, usePalette } from '@/ui';
import { CustomerForm } from './customer-form';
import { useCustomer, useUpdateCustomer } from './customer-record';

export function EditCustomerScreen() {
  const palette = usePalette();
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { membership } = useSession();
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('mobile.customerEdit.title') }} />
      {membership?.permissions.includes('customers:write') ? (
        <EditCustomer key={id} palette={palette} customerId={id} />
      ) : (
        <NotYourJob palette={palette} why={t('mobile.customerEdit.noPermission')} />
      )}
    </>
  );
}

function EditCustomer({ palette, customerId }: { palette: Palette; customerId: string }) {
  const t = useT();
  const goBack = useWayBack(`/customer/${customerId}`);
  const customer = useCustomer(customerId);
  const update = useUpdateCustomer(customerId);
  const label = t('jobs.saveChanges');
  const save = useSubmit({
    label,
    write: update.mutateAsync,
    leave: goBack,
    done: (_answer, { fullName }) => ({
      title: t('mobile.customerEdit.updated'),
      description: fullName,
      variant: 'success',
    }),
  });

  if (!customer.data) {
    return (
      <MissingRecord
        palette={palette}
        read={customer}
        couldNotLoad={t('mobile.customer.couldNotLoad')}
        notHere={t('mobile.customer.notHere')}
        notHereBody={t('mobile.customerEdit.maybeDeleted')}
      />
    );
  }
  return (
    <CustomerForm
      palette={palette}
      initial={customer.data}
      submitLabel={label}
      busy={update.isPending}
      error={update.error}
      onSubmit={save}
    />
  );
}
