/*
 * Draws the whole screen for entering or changing a customer and holds the typed text in its own
 * state. A press on the footer's button trims that text and hands it to onSubmit. The write itself
 * belongs to the caller, who reports on it through busy and error, both shown in the footer. The
 * text is not cleared after a submit, so it is still there for another try when the write fails.
 */
import { type ReactNode, useRef, useState } from 'react';
import type { TextInputInstance } from 'react-native';
import { useT } from '@/data/translation';
import { Card, Field, FormScreen, type Palette, SubmitFooter } from '@/ui';
import type { CustomerDetail, CustomerInput } from './customer-record';

interface CustomerFormProps {
  palette: Palette;
  /** The customer to change; absent for a new one. */
  initial?: CustomerDetail;
  submitLabel: string;
  busy: boolean;
  /**
   * The footer shows it as the problem; null when there is none.
   */
  error: Error | null;
  onSubmit: (customer: CustomerInput) => void;
  /** Stands below the customer's own fields. */
  extra?: ReactNode;
}

/** Who a customer is and how to reach them. */
export function CustomerForm(props: CustomerFormProps) {
  const { palette, initial, submitLabel, busy, error, onSubmit, extra } = props;
  const t = useT();
  // The initial customer is read on the first render only. One that arrives or changes later does
  // not reach the fields, so the form should be mounted once the customer is loaded, or be given a
  // new key for another one.
  const [name, setName] = useState(initial?.fullName ?? '');
  const [phone, setPhone] = useState(initial?.phone ?? '');
  const [email, setEmail] = useState(initial?.email ?? '');
  const [notes, setNotes] = useState(initial?.notes ?? '');
  // The list is edited as one line: ["landlord", "commercial"] shows as "landlord, commercial",
  // and submit splits it at the commas again.
  const [tags, setTags] = useState(initial?.tags.join(', ') ?? '');
  // Lets the name field pass the focus on to the phone field.
  const phoneInput = useRef<TextInputInstance>(null);

  // It does not check the name itself; the footer's button is disabled while the name is blank.
  // Optional fields left blank go out as undefined, so a phone of two spaces is not sent as text.
  // Tags lose their outer spaces and empty pieces: "landlord,, commercial" gives two tags, and an
  // empty line gives an empty list.
  const submit = () =>
    onSubmit({
      fullName: name.trim(),
      phone: phone.trim() || undefined,
      email: email.trim() || undefined,
      notes: notes.trim() || undefined,
      tags: tags
        .split(',')
        .map((tag) => tag.trim())
        .filter((tag) => tag !== ''),
    });

  // The name takes the focus at once only for a new customer, so that opening an existing one does
  // not bring up the keyboard. Its submitBehavior of "submit" keeps the field from losing focus by
  // itself on the next key, and the keyboard stays up while the focus moves to the phone.
  return (
    <FormScreen
      palette={palette}
      footer={
        <SubmitFooter
          palette={palette}
          problem={error}
          label={submitLabel}
          busy={busy}
          disabled={name.trim() === ''}
          onPress={submit}
        />
      }
    >
      {/* Nothing is completed by the phone, which would offer the member's own details. */}
      <Card palette={palette} title={t('mobile.customerForm.whoTheyAre')}>
        <Field
          palette={palette}
          label={t('common.name')}
          placeholder={t('mobile.customerForm.namePlaceholder')}
          autoCapitalize="words"
          autoComplete="off"
          autoFocus={!initial}
          returnKeyType="next"
          submitBehavior="submit"
          onSubmitEditing={() => phoneInput.current?.focus()}
          value={name}
          onChangeText={setName}
        />
        <Field
          ref={phoneInput}
          palette={palette}
          label={t('common.phone')}
          placeholder="07700 900123"
          hint={t('mobile.customerForm.phoneHint')}
          keyboardType="phone-pad"
          autoComplete="off"
          value={phone}
          onChangeText={setPhone}
        />
        <Field
          palette={palette}
          label={t('common.email')}
          placeholder="jane@example.com"
          hint={t('mobile.customerForm.emailHint')}
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
          value={email}
          onChangeText={setEmail}
        />
      </Card>
      <Card palette={palette} title={t('mobile.customerForm.filing')}>
        <Field
          palette={palette}
          label={t('customers.table.tags')}
          placeholder="landlord, commercial"
          hint={t('mobile.customerForm.tagsHint')}
          autoCapitalize="none"
          autoComplete="off"
          value={tags}
          onChangeText={setTags}
        />
      </Card>
      <Card palette={palette} title={t('common.notes')}>
        <Field
          palette={palette}
          label={t('mobile.subcontractor.notesPlaceholder')}
          placeholder={t('mobile.customerForm.notesPlaceholder')}
          multiline
          numberOfLines={4}
          value={notes}
          onChangeText={setNotes}
        />
      </Card>
      {extra}
    </FormScreen>
  );
}
