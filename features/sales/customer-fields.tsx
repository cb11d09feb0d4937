/*
 * Turns a customer into form text, draws the inputs for it, and turns the text back into what the
 * service takes. The state lives with whoever owns the form; the inputs read and change it through
 * the form passed in. The type of that state is derived from customerFields, so a field added
 * there also reaches the binding of the inputs and the parameter of customerInput. Tags are a
 * single string in the form and a list outside it.
 */
import { inEnglish, useT } from '@/data/translation';
import { Card, type Edits, Field, type Palette } from '@/ui';
import type { CustomerDetail, CustomerInput } from './customer-record';

/** Who a customer is and how to reach them, as a form shows it. */
export const customerFields = (customer?: CustomerDetail) => ({
  name: customer?.fullName ?? '',
  phone: customer?.phone ?? '',
  email: customer?.email ?? '',
  tags: customer?.tags.join(', ') ?? '',
  notes: customer?.notes ?? '',
});

type Fields = ReturnType<typeof customerFields>;

/** The form as the service takes it; null until it has a name. */
export function customerInput({ name, phone, email, tags, notes }: Fields): CustomerInput | null {
  // A name of nothing but spaces counts as none. The caller has to deal with null before it sends
  // anything.
  if (name.trim() === '') return null;
  // A blank phone, email or note becomes undefined, whereas tags is a list even when empty.
  // "landlord, , commercial " gives ["landlord", "commercial"]: each piece is trimmed first, so
  // that pieces of spaces are dropped too. A tag typed twice stays twice.
  return {
    fullName: name.trim(),
    phone: phone.trim() || undefined,
    email: email.trim() || undefined,
    notes: notes.trim() || undefined,
    tags: tags
      .split(',')
      .map((tag) => tag.trim())
      .filter((tag) => tag !== ''),
  };
}

interface CustomerFieldsProps {
  palette: Palette;
  /**
   * Must hold the fields that customerFields returns, since each input is bound by one of their
   * names.
   */
  form: Edits<Fields>;
  autoFocus?: boolean;
}

export function CustomerFields({ palette, form, autoFocus }: CustomerFieldsProps) {
  const t = useT();
  // Nothing is completed by the phone, which would offer the member's own details.
  const bind = (name: keyof Fields) => ({ ...form.text(name), palette, autoComplete: 'off' as const });
  return (
    <>
      <Card palette={palette} title={t('mobile.customerForm.whoTheyAre')}>
        <Field
          {...bind('name')}
          label={t('common.name')}
          placeholder={t('mobile.customerForm.namePlaceholder')}
          autoCapitalize="words"
          autoFocus={autoFocus}
        />
        <Field
          {...bind('phone')}
          label={t('common.phone')}
          placeholder="07700 900123"
          hint={t('mobile.customerForm.phoneHint')}
          keyboardType="phone-pad"
        />
        <Field
          {...bind('email')}
          label={t('common.email')}
          placeholder="jane@example.com"
          hint={t('mobile.customerForm.emailHint')}
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
        />
      </Card>
      <Card palette={palette} title={t('mobile.customerForm.filing')}>
        <Field
          {...bind('tags')}
          label={t('customers.table.tags')}
          placeholder={inEnglish('landlord, commercial', t('customers.dialog.tagsPlaceholder'))}
          hint={t('mobile.customerForm.tagsHint')}
          autoCapitalize="none"
        />
      </Card>
      <Card palette={palette} title={t('common.notes')}>
        <Field
          {...bind('notes')}
          label={t('mobile.subcontractor.notesPlaceholder')}
          placeholder={t('mobile.customerForm.notesPlaceholder')}
          multiline
          numberOfLines={4}
        />
      </Card>
    </>
  );
}
