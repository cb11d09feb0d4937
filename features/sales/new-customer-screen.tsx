import { useLocalSearchParams } from 'expo-router';
import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { Card, FormScreen, PermittedScreen, SubmitFooter, type, useEdits, usePalette, useSubmit } from '@/ui';
import { useLeaveWithCustomer } from './add-customer';
import { AddressFields, addressInput, typedAddress } from './address-fields';
import { CustomerFields, customerFields, customerInput } from './customer-fields';
import { useCreateCustomer } from './customer-record';
import { keepForNext } from './property-fields';

export function NewCustomerScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('customers.dialog.newCustomer')}
      permission="customers:write"
      refusal={t('mobile.newCustomer.noPermission')}
    >
      <NewCustomer />
    </PermittedScreen>
  );
}

/** A customer with, if it is known already, the address at which the first work is to be done. */
function NewCustomer() {
  const palette = usePalette();
  const t = useT();
  const { field } = useLocalSearchParams<{ field?: string }>();
  const leaveWith = useLeaveWithCustomer(field);
  const add = useSubmit(useCreateCustomer(), {
    label: t('mobile.newCustomer.add'),
    leave: ({ id }, { fullName }) => leaveWith({ id, fullName }),
    done({ id, addressSaved }, { fullName, firstAddress }) {
      if (!addressSaved && firstAddress) keepForNext(id, firstAddress);
      return {
        title: t('mobile.act.addedName', { name: fullName }),
        description: addressSaved ? undefined : t('mobile.newCustomer.addressFailed'),
        variant: addressSaved ? 'success' : 'warning',
      };
    },
  });
  const form = useEdits({ ...customerFields(), ...typedAddress() }, add);

  const customer = customerInput(form.fields);
  const site = { isPrimary: true, ...addressInput(form.fields) };
  const firstAddress = site.line1 === '' ? undefined : site;
  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter palette={palette} submit={add} input={customer && { ...customer, firstAddress }} />
      }
    >
      <CustomerFields palette={palette} form={form} autoFocus />
      <Card palette={palette} title={t('mobile.newCustomer.whereTheyAre')}>
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.newCustomer.addressHint')}
        </Text>
        <AddressFields palette={palette} form={form} brief />
      </Card>
    </FormScreen>
  );
}
