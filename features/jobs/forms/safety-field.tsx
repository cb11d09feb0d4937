import type { Palette } from '@/ui';
import { ChecklistRow } from './answer-row';
import { answerPlace } from './left-answers';
import { LocationField } from './location-field';
import { PhotoField } from './photo-field';
import type { SafetyFormField } from './questions';
import { useSetSafetyFormField } from './safety-forms';
import { SignatureField } from './signature-field';

/** What every kind of question needs to show and write its answer. */
export interface SafetyFieldProps {
  palette: Palette;
  jobId: string;
  formId: string;
  field: SafetyFormField;
  /** As shown: with a mark when it must be answered. */
  label: string;
  disabled: boolean;
}

interface AnyFieldProps extends Omit<SafetyFieldProps, 'label'> {
  /** A link to its photo, once there is one. */
  photoUrl: string | undefined;
}

/** A question of a safety form, answered in place. */
export function SafetyField({ photoUrl, ...props }: AnyFieldProps) {
  const { field } = props;
  const label = field.required ? `${field.label} *` : field.label;
  if (field.type === 'signature') return <SignatureField {...props} label={label} />;
  if (field.type === 'photo') return <PhotoField {...props} label={label} url={photoUrl} />;
  if (field.type === 'gps') return <LocationField {...props} label={label} />;
  return <PlainField {...props} label={label} />;
}

function PlainField({ palette, jobId, formId, field, label, disabled }: SafetyFieldProps) {
  const answer = useSetSafetyFormField(jobId);
  return (
    <ChecklistRow
      palette={palette}
      item={field}
      label={label}
      place={answerPlace('safety-form', formId, field.id, jobId)}
      disabled={disabled}
      problem={answer.error}
      onChange={(patch, id) => answer.mutateAsync({ formId, fieldId: field.id, patch, id })}
    />
  );
}
