import { Stack, useRouter } from 'expo-router';
import { useState } from 'react';
import { Text } from 'react-native';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { Card, NotYourJob, type Palette, type, usePalette, useToast } from '@/ui';
import { AddressFields, addressInput, typedAddress } from './address-fields';
import { CustomerForm } from './customer-form';
import { type CustomerInput, useCreateCustomer } from './customer-record';

export function NewCustomerScreen() {
  const palette = usePalette();
  const t = useT();
  const { membership } = useSession();
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('customers.dialog.newCustomer') }} />
      {membership?.permissions.includes('customers:write') ? (
        <NewCustomer palette={palette} />
      ) : (
        <NotYourJob palette={palette} why={t('mobile.newCustomer.noPermission')} />
      )}
    </>
  );
}

/** A customer with, if it is known already, the address at which the first work is to be done. */
function NewCustomer({ palette }: { palette: Palette }) {
  const t = useT();
  const router = useRouter();
  const { showToast } = useToast();
  const creation = useCreateCustomer();
  const [address, setAddress] = useState(typedAddress());

  const add = (customer: CustomerInput) => {
    const firstAddress = { isPrimary: true, ...addressInput(address) };
    creation.mutate(
      { ...customer, firstAddress: firstAddress.line1 === '' ? undefined : firstAddress },
      {
        onSuccess: ({ id, addressSaved }) => {
          router.replace(`/customer/${id}`);
          showToast({
            title: t('mobile.act.addedName', { name: customer.fullName }),
            description: addressSaved ? undefined : t('mobile.newCustomer.addressFailed'),
            variant: addressSaved ? 'success' : 'warning',
          });
        },
      },
    );
  };

  return (
    <CustomerForm
      palette={palette}
      submitLabel={t('mobile.newCustomer.add')}
      busy={creation.isPending}
      error={creation.error}
      onSubmit={add}
      extra={
        <Card palette={palette} title={t('mobile.newCustomer.whereTheyAre')}>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {t('mobile.newCustomer.addressHint')}
          </Text>
          <AddressFields palette={palette} address={address} onChange={setAddress} brief />
        </Card>
      }
    />
  );
}
