import { Stack, useLocalSearchParams } from 'expo-router';
import { useT } from '@/data/translation';
import { useSubmit } from '@/features/use-submit';
import { useWayBack } from '@/shell/way-back';
import { MissingRecord, NoticeScreen, type Palette, usePalette } from '@/ui';
import { type CustomerSite, useCustomer, useSaveProperty } from './customer-record';
import { PropertyForm } from './property-form';

/** Adds a site to a customer. */
export function NewPropertyScreen() {
  const palette = usePalette();
  const t = useT();
  const { customerId } = useLocalSearchParams<{ customerId?: string }>();
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('mobile.customer.addAnAddress') }} />
      {customerId ? (
        <SavedProperty palette={palette} customerId={customerId} />
      ) : (
        <NoticeScreen
          palette={palette}
          title={t('mobile.assetNew.noCustomer')}
          body={t('mobile.property.noCustomerHint')}
        />
      )}
    </>
  );
}

export function EditPropertyScreen() {
  const palette = usePalette();
  const t = useT();
  const { id, customerId = '' } = useLocalSearchParams<{ id: string; customerId?: string }>();
  const customer = useCustomer(customerId);
  const site = customer.data?.properties.find((each) => each.id === id);
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('customers.detail.properties.editTitle') }} />
      {site ? (
        <SavedProperty key={id} palette={palette} customerId={customerId} site={site} />
      ) : (
        <MissingRecord
          palette={palette}
          read={customer}
          couldNotLoad={t('mobile.property.loadError')}
          notHere={t('mobile.property.notHere')}
          notHereBody={t('mobile.asset.maybeDeleted')}
        />
      )}
    </>
  );
}

interface SavedPropertyProps {
  palette: Palette;
  customerId: string;
  /** Absent for a new one. */
  site?: CustomerSite;
}

/** The form, with what happens to it. */
function SavedProperty({ palette, customerId, site }: SavedPropertyProps) {
  const t = useT();
  const goBack = useWayBack(`/customer/${customerId}`);
  const saving = useSaveProperty(customerId, site?.id);
  const label = t(site ? 'jobs.saveChanges' : 'customers.detail.properties.saveButton');
  const save = useSubmit({
    label,
    write: saving.mutateAsync,
    leave: goBack,
    done: (_answer, { line1 }) => ({
      title: t(site ? 'mobile.property.updated' : 'mobile.property.added'),
      description: line1,
      variant: 'success',
    }),
  });
  return (
    <PropertyForm
      palette={palette}
      initial={site}
      submitLabel={label}
      busy={saving.isPending}
      error={saving.error}
      onSubmit={save}
    />
  );
}
