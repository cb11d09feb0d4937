/** A question of a safety form with its answer in it. */
export interface SafetyFormField {
  id: string;
  type: string;
  label: string;
  required?: boolean;
  /** The field shows only while that other field has this answer. */
  showWhen?: { fieldId: string; equals?: string } | null;
  checked?: boolean;
  yesNoValue?: string | null;
  selectValue?: string | null;
  signatureData?: string | null;
  photoStoragePath?: string | null;
  gpsLat?: number | null;
  gpsLng?: number | null;
  inputValue?: string | null;
}

/** The answer as a text, which the conditions of other fields compare. */
export function safetyFormAnswerValue(field: SafetyFormField): string {
  switch (field.type) {
    case 'checkbox':
      return field.checked ? 'checked' : '';
    case 'yesno':
      return field.yesNoValue ?? '';
    case 'select':
      return field.selectValue ?? '';
    case 'signature':
      return field.signatureData ? 'signed' : '';
    case 'photo':
      return field.photoStoragePath ? 'attached' : '';
    case 'gps':
      return field.gpsLat != null && field.gpsLng != null ? 'captured' : '';
    default:
      return field.inputValue ?? '';
  }
}

export function isSafetyFormFieldAnswered(field: SafetyFormField): boolean {
  const answer = safetyFormAnswerValue(field);
  if (field.type === 'yesno') return answer === 'yes' || answer === 'no';
  return field.type === 'select' ? answer !== '' : answer.trim() !== '';
}

/** A field shows while the fields that it hangs on show and have the answers that it asks for. */
export function isSafetyFormFieldVisible(
  field: SafetyFormField,
  fields: readonly SafetyFormField[],
): boolean {
  const chain = [field];
  for (let link = field; link.showWhen; ) {
    const controllingId = link.showWhen.fieldId;
    const controlling = fields.find(({ id }) => id === controllingId);
    if (!controlling) break;
    // Fields that wait for one another could never be answered: show them.
    if (chain.includes(controlling)) return true;
    chain.push(controlling);
    link = controlling;
  }
  return chain.every((link, index) => {
    const controlling = chain[index + 1];
    return !controlling || safetyFormAnswerValue(controlling) === link.showWhen?.equals;
  });
}

const visibleFieldsOf = (fields: readonly SafetyFormField[]) =>
  fields.filter((field) => isSafetyFormFieldVisible(field, fields));

export function missingRequiredFields(fields: readonly SafetyFormField[]): SafetyFormField[] {
  return visibleFieldsOf(fields).filter((field) => field.required && !isSafetyFormFieldAnswered(field));
}

export function safetyFormProgress(fields: readonly SafetyFormField[]) {
  const visibleFields = visibleFieldsOf(fields);
  return { visibleFields, answeredCount: visibleFields.filter(isSafetyFormFieldAnswered).length };
}
