import { type KeyedMessage, message } from '@/i18n';
import { freeKey, keyFromLabel } from '../label-keys';

export const CUSTOM_FIELD_TYPES = ['text', 'number', 'select', 'multiselect', 'boolean', 'date'] as const;
export type CustomFieldType = (typeof CUSTOM_FIELD_TYPES)[number];

/** A field that a business adds to its jobs. The answers on jobs are filed under its key. */
export interface CustomField {
  key: string;
  label: string;
  type: CustomFieldType;
  required: boolean;
  /** Only where there is something to choose from. */
  options?: string[];
  appliesTo: 'job';
}

/** A field as the editor hands it over; one added in this edit has no key yet. */
export interface CustomFieldInput {
  key?: string | null;
  label: string;
  type: CustomFieldType;
  required?: boolean;
  options?: readonly string[];
}

interface BuiltFields {
  fields: CustomField[];
  error: KeyedMessage | null;
}

export function typeHasOptions(type: CustomFieldType): boolean {
  return type === 'select' || type === 'multiselect';
}

export function customFieldKeyFromLabel(label: string): string {
  return keyFromLabel(label, 'field');
}

/** Turns the edited list into the stored one, unless answers on jobs would lose their field or its meaning. */
export function buildCustomFields(
  edited: readonly CustomFieldInput[],
  keysWithAnswers: ReadonlySet<string>,
  current: readonly CustomField[],
): BuiltFields {
  const retained = edited.filter((field) => field.label.trim() !== '');
  const taken = new Set(retained.flatMap((field) => field.key || []));
  const answered = current.filter((field) => keysWithAnswers.has(field.key));
  const error = findRemoved(answered, taken) ?? findRetyped(answered, retained) ?? findChoiceless(retained);
  if (error) return { fields: [], error };

  const fields = retained.map((field): CustomField => {
    const key = field.key ?? freeKey(customFieldKeyFromLabel(field.label), taken);
    taken.add(key);
    return {
      key,
      label: field.label.trim(),
      type: field.type,
      required: field.required ?? false,
      ...(typeHasOptions(field.type) && { options: choicesOf(field) }),
      appliesTo: 'job',
    };
  });
  return { fields, error: null };
}

const choicesOf = (field: CustomFieldInput) =>
  (field.options ?? []).map((option) => option.trim()).filter(Boolean);

function findRemoved(answered: readonly CustomField[], retainedKeys: ReadonlySet<string>) {
  const removed = answered.filter((field) => !retainedKeys.has(field.key));
  if (removed.length === 0) return null;
  const fields = removed.map((field) => field.label).join(', ');
  return removed.length === 1
    ? message('errors.customFields.clearOnJobsOne', { fields })
    : message('errors.customFields.clearOnJobsMany', { fields });
}

function findRetyped(answered: readonly CustomField[], retained: readonly CustomFieldInput[]) {
  const [retyped] = retained.flatMap(
    ({ key, type }) => answered.find((field) => field.key === key && field.type !== type) ?? [],
  );
  return retyped ? message('errors.customFields.typeCannotChange', { label: retyped.label }) : null;
}

function findChoiceless(retained: readonly CustomFieldInput[]) {
  const choiceless = retained.find((field) => typeHasOptions(field.type) && choicesOf(field).length === 0);
  return choiceless ? message('errors.customFields.needsAChoice', { label: choiceless.label.trim() }) : null;
}
