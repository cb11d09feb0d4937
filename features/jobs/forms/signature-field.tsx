import { useState } from 'react';
import { useT } from '@/data/translation';
import { Button, describeError, SendingFileRow } from '@/ui';
import { SignaturePicture } from '../signing/signature-picture';
import { SigningSheet } from '../signing/signing-sheet';
import { Question } from './answer-row';
import { useKeptAnswer } from './kept-answer';
import type { SafetyFieldProps } from './safety-field';
import { placeOf, useSetSafetyFormField } from './safety-forms';

/** A signature can be replaced, not removed. */
export function SignatureField({ palette, jobId, formId, field, label, disabled }: SafetyFieldProps) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  const answer = useSetSafetyFormField(jobId);
  const kept = useKeptAnswer<string>(placeOf(formId, field.id), (signatureData, id) =>
    answer.mutateAsync({ formId, fieldId: field.id, patch: { signatureData }, id }),
  );
  const signature = kept.value ?? field.signatureData;
  return (
    <Question palette={palette} label={label}>
      {signature ? <SignaturePicture data={signature} label={field.label} /> : null}
      {kept.value !== undefined && !kept.isSending && (
        <SendingFileRow
          palette={palette}
          status="failed"
          error={answer.error ? describeError(answer.error) : t('mobile.queue.didNotWork')}
          onTryAgain={() => void kept.send()}
          onRemove={kept.drop}
        />
      )}
      {!disabled && (
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t(signature ? 'mobile.safety.signAgain' : 'jobs.signOff.sign')}
          onPress={() => setOpen(true)}
        />
      )}
      {isOpen && (
        <SigningSheet
          palette={palette}
          title={field.label}
          onSave={(data) => {
            kept.keep(data);
            void kept.send();
            setOpen(false);
          }}
          onClose={() => setOpen(false)}
        />
      )}
    </Question>
  );
}
