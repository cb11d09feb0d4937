import { useState } from 'react';
import { useT } from '@/data/translation';
import { Card, Field, FormScreen, type Palette, SubmitFooter, TickRow } from '@/ui';
import { AddressFields, addressInput, typedAddress } from './address-fields';
import type { CustomerSite, PropertyInput } from './customer-record';

interface PropertyFormProps {
  palette: Palette;
  /** The site to change; absent for a new one. */
  initial?: CustomerSite;
  submitLabel: string;
  busy: boolean;
  error: Error | null;
  onSubmit: (property: PropertyInput) => void;
}

/** Where a site is, and what whoever goes there should know. */
export function PropertyForm({ palette, initial, submitLabel, busy, error, onSubmit }: PropertyFormProps) {
  const t = useT();
  const [address, setAddress] = useState(() => typedAddress(initial?.address));
  const [name, setName] = useState(initial?.label ?? '');
  const [access, setAccess] = useState(initial?.notes ?? '');
  const [isPrimary, setPrimary] = useState(initial?.isPrimary ?? false);

  const { line1, city, postalCode, country } = addressInput(address);
  const complete = [line1, city, postalCode, country].every((part) => part !== '');

  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          problem={error}
          label={submitLabel}
          busy={busy}
          disabled={!complete}
          onPress={() =>
            onSubmit({
              ...addressInput(address),
              label: name.trim() || undefined,
              notes: access.trim() || undefined,
              isPrimary,
            })
          }
        />
      }
    >
      <Card palette={palette} title={t('mobile.asset.where')}>
        <AddressFields palette={palette} address={address} onChange={setAddress} autoFocus={!initial} />
      </Card>
      <Card palette={palette} title={t('mobile.property.about')}>
        <Field
          palette={palette}
          label={t('mobile.property.nameIt')}
          placeholder={t('mobile.property.namePlaceholder')}
          hint="Optional. What people call it, when a customer has more than one."
          autoCapitalize="sentences"
          autoComplete="off"
          value={name}
          onChangeText={setName}
        />
        <Field
          palette={palette}
          label={t('mobile.property.gettingIn')}
          placeholder={t('mobile.property.accessPlaceholder')}
          hint={t('mobile.property.accessHint')}
          multiline
          numberOfLines={3}
          value={access}
          onChangeText={setAccess}
        />
        <TickRow
          palette={palette}
          label={t('mobile.property.mainAddress')}
          detail={t('mobile.property.mainAddressHint')}
          ticked={isPrimary}
          onPress={() => setPrimary(!isPrimary)}
        />
      </Card>
    </FormScreen>
  );
}
