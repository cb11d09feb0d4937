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

/** The field whose answer decides whether this one shows. */
const controllingField = ({ showWhen }: SafetyFormField, fields: readonly SafetyFormField[]) =>
  showWhen && fields.find(({ id }) => id === showWhen.fieldId);

/** Whether the chain of controlling fields comes back to the field: none of them could ever be answered. */
function waitsForItself(field: SafetyFormField, fields: readonly SafetyFormField[]): boolean {
  let link = controllingField(field, fields);
  for (let steps = fields.length; link && link !== field && steps > 0; steps -= 1) {
    link = controllingField(link, fields);
  }
  return link === field;
}

/** A field shows while the field that it hangs on shows and has the answer that it asks for. */
export function isSafetyFormFieldVisible(
  field: SafetyFormField,
  fields: readonly SafetyFormField[],
): boolean {
  const controlling = controllingField(field, fields);
  if (!controlling || waitsForItself(field, fields)) return true;
  return (
    safetyFormAnswerValue(controlling) === field.showWhen?.equals &&
    isSafetyFormFieldVisible(controlling, fields)
  );
}

const visibleFieldsOf = <Field extends SafetyFormField>(fields: readonly Field[]): Field[] =>
  fields.filter((field) => isSafetyFormFieldVisible(field, fields));

export function missingRequiredFields(fields: readonly SafetyFormField[]): SafetyFormField[] {
  return visibleFieldsOf(fields).filter((field) => field.required && !isSafetyFormFieldAnswered(field));
}

export function safetyFormProgress<Field extends SafetyFormField>(fields: readonly Field[]) {
  const visibleFields = visibleFieldsOf(fields);
  return { visibleFields, answeredCount: visibleFields.filter(isSafetyFormFieldAnswered).length };
}
