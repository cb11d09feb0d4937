import { useT } from '@/data/translation';
import type { PropertyAddress } from '@/features/sales/property-address';
import { Card, COUNTRY_OPTIONS, type Edits, Field, type Palette, Select } from '@/ui';
import type { PersonalDetailsValues } from './team-members';

interface Person {
  fullName: string;
  phone: string | null;
  nextOfKinName: string | null;
  nextOfKinPhone: string | null;
  address: PropertyAddress | null;
}

/** What is kept of a person, as a form shows it. */
export const personFields = ({ address, ...person }: Person) => ({
  fullName: person.fullName,
  phone: person.phone ?? '',
  kinName: person.nextOfKinName ?? '',
  kinPhone: person.nextOfKinPhone ?? '',
  line1: address?.line1 ?? '',
  line2: address?.line2 ?? '',
  city: address?.city ?? '',
  region: address?.region ?? '',
  postalCode: address?.postalCode ?? '',
  country: address?.country?.toUpperCase() ?? '',
});

type Fields = ReturnType<typeof personFields>;

/** The form as the service takes it. Without a first line there is no address. */
export function personInput(fields: Fields): PersonalDetailsValues {
  const text = (name: keyof Fields) => fields[name].trim();
  return {
    fullName: text('fullName'),
    phone: text('phone') || null,
    nextOfKinName: text('kinName') || null,
    nextOfKinPhone: text('kinPhone') || null,
    address: text('line1')
      ? {
          line1: text('line1'),
          ...(text('line2') && { line2: text('line2') }),
          city: text('city'),
          region: text('region'),
          postalCode: text('postalCode'),
          country: text('country').toUpperCase(),
        }
      : null,
  };
}

interface PersonalDetailsFieldsProps {
  palette: Palette;
  form: Edits<Fields>;
  /** Somebody else sets it. */
  isNameFixed: boolean;
}

export function PersonalDetailsFields({ palette, form, isNameFixed }: PersonalDetailsFieldsProps) {
  const t = useT();
  const bind = (name: keyof Fields) => ({ ...form.text(name), palette });
  return (
    <>
      <Card palette={palette} title={t('customers.table.contact')}>
        <Field
          {...bind('fullName')}
          label={t('common.name')}
          hint={t(isNameFixed ? 'mobile.profile.readOnlyHint' : 'mobile.personal.nameHint')}
          autoCapitalize="words"
          editable={!isNameFixed}
        />
        <Field
          {...bind('phone')}
          label={t('common.phone')}
          placeholder="07700 900123"
          keyboardType="phone-pad"
        />
      </Card>
      <Card palette={palette} title={t('mobile.member.nextOfKin')}>
        <Field
          {...bind('kinName')}
          label={t('common.name')}
          placeholder={t('mobile.personal.whoToRing')}
          autoCapitalize="words"
          autoComplete="off"
        />
        <Field
          {...bind('kinPhone')}
          label={t('mobile.personal.theirPhone')}
          placeholder="07700 900456"
          hint={t('mobile.personal.kinHint')}
          keyboardType="phone-pad"
          autoComplete="off"
        />
      </Card>
      <Card palette={palette} title={t('mobile.personal.homeAddress')}>
        <Field
          {...bind('line1')}
          label={t('team.detail.addressLine1')}
          placeholder="14 Marlborough Road"
          hint={t('mobile.personal.blankRemoves')}
          autoCapitalize="words"
        />
        <Field {...bind('line2')} label={t('team.detail.addressLine2')} autoCapitalize="words" />
        <Field {...bind('city')} label={t('mobile.property.town')} autoCapitalize="words" />
        <Field {...bind('region')} label={t('mobile.property.county')} autoCapitalize="words" />
        <Field
          {...bind('postalCode')}
          label={t('mobile.emailJob.postcode')}
          autoCapitalize="characters"
          autoCorrect={false}
        />
        <Select
          palette={palette}
          label={t('team.detail.country')}
          value={form.fields.country || null}
          options={COUNTRY_OPTIONS}
          searchPlaceholder={t('mobile.property.searchCountries')}
          onChange={(country) => form.edit({ country })}
        />
      </Card>
    </>
  );
}
