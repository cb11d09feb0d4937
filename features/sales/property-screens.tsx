import { Stack, useLocalSearchParams } from 'expo-router';
import { useT } from '@/data/translation';
import { useWayBack } from '@/shell/way-back';
import { MissingRecord, NoticeScreen, type Palette, usePalette, useToast } from '@/ui';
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
  const { showToast } = useToast();
  const goBack = useWayBack(`/customer/${customerId}`);
  const saving = useSaveProperty(customerId, site?.id);
  return (
    <PropertyForm
      palette={palette}
      initial={site}
      submitLabel={t(site ? 'jobs.saveChanges' : 'customers.detail.properties.saveButton')}
      busy={saving.isPending}
      error={saving.error}
      onSubmit={(property) =>
        saving.mutate(property, {
          onSuccess: () => {
            goBack();
            showToast({
              title: t(site ? 'mobile.property.updated' : 'mobile.property.added'),
              description: property.line1,
              variant: 'success',
            });
          },
        })
      }
    />
  );
}
