import { Stack, useRouter } from 'expo-router';
import { useState } from 'react';
import { Text } from 'react-native';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useSubmit } from '@/features/use-submit';
import { Card, NotYourJob, type Palette, type, usePalette } from '@/ui';
import { AddressFields, addressInput, typedAddress } from './address-fields';
import { CustomerForm } from './customer-form';
import { useCreateCustomer } from './customer-record';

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
  const creation = useCreateCustomer();
  const [address, setAddress] = useState(typedAddress());

  const firstAddress = { isPrimary: true, ...addressInput(address) };
  const label = t('mobile.newCustomer.add');
  const add = useSubmit({
    label,
    write: creation.mutateAsync,
    leave: ({ id }) => router.replace(`/customer/${id}`),
    done: ({ addressSaved }, { fullName }) => ({
      title: t('mobile.act.addedName', { name: fullName }),
      description: addressSaved ? undefined : t('mobile.newCustomer.addressFailed'),
      variant: addressSaved ? 'success' : 'warning',
    }),
  });

  return (
    <CustomerForm
      palette={palette}
      submitLabel={label}
      busy={creation.isPending}
      error={creation.error}
      onSubmit={(customer) =>
        add({ ...customer, firstAddress: firstAddress.line1 === '' ? undefined : firstAddress })
      }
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
