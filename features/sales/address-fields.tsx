/*
 * Turns a stored address into form text, draws the inputs for it, and turns the text back into
 * what the service takes. The inputs keep no state of their own: they read and change the form
 * they are given, which starts from typedAddress and is cleaned by addressInput. Coordinates have
 * no place in the typed form, so the result carries none. Nothing here requires a part to be
 * filled in; a blank town comes out as an empty string.
 */
import { inEnglish, useT } from '@/data/translation';
import { COUNTRY_OPTIONS, type Edits, Field, type Palette, Select } from '@/ui';
import type { PropertyInput } from './customer-record';
import type { PropertyAddress } from './property-address';

/** An address as it is being typed. */
type TypedAddress = Required<Omit<PropertyAddress, 'lat' | 'lng'>>;

/**
 * Only null and undefined are replaced, so each input gets a string. No address at all gives empty
 * parts and the country "GB", while a stored country of "" stays "".
 */
export const typedAddress = (address?: PropertyAddress | null): TypedAddress => ({
  line1: address?.line1 ?? '',
  line2: address?.line2 ?? '',
  city: address?.city ?? '',
  region: address?.region ?? '',
  postalCode: address?.postalCode ?? '',
  country: address?.country ?? 'GB',
});

/** The address as the service takes it. */
export const addressInput = (typed: TypedAddress) =>
  ({
    line1: typed.line1.trim(),
    line2: typed.line2.trim() || undefined,
    city: typed.city.trim(),
    region: typed.region.trim(),
    postalCode: typed.postalCode.trim(),
    country: typed.country.trim().toUpperCase(),
  }) satisfies Partial<PropertyInput>;

interface AddressFieldsProps {
  palette: Palette;
  /**
   * The text inputs change it through text, the country list through edit.
   */
  form: Edits<TypedAddress>;
  /** Asks only for what every address has. */
  brief?: boolean;
  autoFocus?: boolean;
}

/**
 * In the brief form line2 and region are hidden but stay in the form's state. A region that was
 * loaded is therefore kept, and for a new address addressInput gives region "" and line2
 * undefined.
 */
export function AddressFields({ palette, form, brief = false, autoFocus }: AddressFieldsProps) {
  const t = useT();
  // The phone would offer the member's own address.
  const bind = (part: keyof TypedAddress) => ({ ...form.text(part), palette, autoComplete: 'off' as const });
  return (
    <>
      <Field
        {...bind('line1')}
        label={t('common.address')}
        placeholder="12 Mill Lane"
        autoCapitalize="words"
        autoFocus={autoFocus}
      />
      {!brief && (
        <Field
          {...bind('line2')}
          label={t('mobile.property.line2')}
          placeholder={t('mobile.property.line2Placeholder')}
          hint={inEnglish('Optional.', t('common.lineItems.optional'))}
          autoCapitalize="words"
        />
      )}
      <Field
        {...bind('city')}
        label={t('mobile.property.town')}
        placeholder={t('mobile.property.townPlaceholder')}
        autoCapitalize="words"
      />
      {!brief && (
        <Field
          {...bind('region')}
          label={t('mobile.property.county')}
          placeholder={t('mobile.property.countyPlaceholder')}
          autoCapitalize="words"
        />
      )}
      <Field
        {...bind('postalCode')}
        label={t('mobile.emailJob.postcode')}
        placeholder="1741 BS"
        autoCapitalize="characters"
        autoCorrect={false}
      />
      <Select
        palette={palette}
        label={t('team.detail.country')}
        value={form.fields.country}
        options={COUNTRY_OPTIONS}
        searchable
        searchPlaceholder={t('mobile.property.searchCountries')}
        hint={brief ? undefined : t('mobile.property.countryHint')}
        onChange={(country) => form.edit({ country })}
      />
    </>
  );
}
