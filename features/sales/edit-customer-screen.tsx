import { Stack, useLocalSearchParams } from 'expo-router';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useWayBack } from '@/shell/way-back';
import { MissingRecord, NotYourJob, type Palette, usePalette, useToast } from '@/ui';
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
  const { showToast } = useToast();
  const goBack = useWayBack(`/customer/${customerId}`);
  const customer = useCustomer(customerId);
  const update = useUpdateCustomer(customerId);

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
      submitLabel={t('jobs.saveChanges')}
      busy={update.isPending}
      error={update.error}
      onSubmit={(changed) =>
        update.mutate(changed, {
          onSuccess: () => {
            goBack();
            showToast({
              title: t('mobile.customerEdit.updated'),
              description: changed.fullName,
              variant: 'success',
            });
          },
        })
      }
    />
  );
}
