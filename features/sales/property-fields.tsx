import { editDraft, ownPlace } from '@/data/sending/draft-store';
import type { Edit } from '@/data/sending/kept-edits';
import { inEnglish, useT } from '@/data/translation';
import { Card, type Edits, Field, type Palette, TickRow } from '@/ui';
import { AddressFields, addressInput, typedAddress } from './address-fields';
import type { CustomerSite, PropertyInput } from './customer-record';

/** Where a site is, and what whoever goes there should know, as a form shows it. */
export const propertyFields = (site?: CustomerSite) => ({
  ...typedAddress(site?.address),
  name: site?.label ?? '',
  access: site?.notes ?? '',
  isPrimary: site?.isPrimary ?? false,
});

type Fields = ReturnType<typeof propertyFields>;

/** The form as the service takes it; null until the address is complete. */
export function propertyInput({ name, access, isPrimary, ...typed }: Fields): PropertyInput | null {
  const address = addressInput(typed);
  const { line1, city, postalCode, country } = address;
  if ([line1, city, postalCode, country].includes('')) return null;
  return { ...address, label: name.trim() || undefined, notes: access.trim() || undefined, isPrimary };
}

/** What could not be sent with its new customer stands in the form for their next address. */
export function keepForNext(customerId: string, address: PropertyInput): void {
  const empty = propertyFields();
  const { line1, line2 = '', city, region, postalCode, country, isPrimary } = address;
  const typed: Partial<Fields> = { line1, line2, city, region, postalCode, country, isPrimary };
  const value = (Object.keys(typed) as (keyof Fields)[]).map(
    (name): Edit<Fields> => ({ name, value: typed[name] ?? '', over: empty[name] }),
  );
  editDraft(ownPlace(`new-property:${customerId}`), (draft) => ({ ...draft, value, initial: [] }));
}

interface PropertyFieldsProps {
  palette: Palette;
  form: Edits<Fields>;
  autoFocus: boolean;
}

export function PropertyFields({ palette, form, autoFocus }: PropertyFieldsProps) {
  const t = useT();
  const { isPrimary } = form.fields;
  return (
    <>
      <Card palette={palette} title={t('mobile.asset.where')}>
        <AddressFields palette={palette} form={form} autoFocus={autoFocus} />
      </Card>
      <Card palette={palette} title={t('mobile.property.about')}>
        <Field
          {...form.text('name')}
          palette={palette}
          label={t('mobile.property.nameIt')}
          placeholder={t('mobile.property.namePlaceholder')}
          hint={inEnglish(
            'Optional. What people call it, when a customer has more than one.',
            t('common.lineItems.optional'),
          )}
          autoCapitalize="sentences"
          autoComplete="off"
        />
        <Field
          {...form.text('access')}
          palette={palette}
          label={t('mobile.property.gettingIn')}
          placeholder={t('mobile.property.accessPlaceholder')}
          hint={t('mobile.property.accessHint')}
          multiline
          numberOfLines={3}
        />
        <TickRow
          palette={palette}
          label={t('mobile.property.mainAddress')}
          detail={t('mobile.property.mainAddressHint')}
          ticked={isPrimary}
          onPress={() => form.edit({ isPrimary: !isPrimary })}
        />
      </Card>
    </>
  );
}
