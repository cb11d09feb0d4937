import { StyleSheet, View } from 'react-native';
import type { PickedFile } from '@/data/sending/use-file-sending';
import { useT } from '@/data/translation';
import { Picture } from '@/platform/picture';
import { Action, ActionRow, Icon, radius, SendingFiles, useCamera, useToast } from '@/ui';
import { Question } from './answer-row';
import type { SafetyFieldProps } from './safety-field';
import { placeOf, useAnswerSafetyFormPhoto } from './safety-forms';

const FILE_NAME = 'safety-photo.jpg';

interface PhotoFieldProps extends SafetyFieldProps {
  url: string | undefined;
}

/** A photo as an answer. The next can be taken while the last one is on its way. */
export function PhotoField({ palette, jobId, formId, field, label, disabled, url }: PhotoFieldProps) {
  const t = useT();
  const { showToast } = useToast();
  const sending = useAnswerSafetyFormPhoto(jobId, formId, field);
  const path = field.photoStoragePath;

  const camera = useCamera({
    place: placeOf(formId, field.id),
    why: 'mobile.safety.photosWhy',
    onShot: (photo) => void answer(photo),
  });

  async function answer(photo: PickedFile) {
    const hasArrived = sending.send(photo);
    // The question has one photo: this one takes the place of those that are not on their way.
    for (const { id, status } of sending.files) if (status !== 'sending') sending.drop(id);
    if (await hasArrived) showToast({ title: t('mobile.safety.photoSaved'), variant: 'success' });
  }

  return (
    <Question palette={palette} label={label}>
      {path && url && <Picture uri={url} cacheKey={path} label={field.label} style={styles.photo} />}
      {path && !url && (
        <View style={[styles.photo, styles.missing, { borderColor: palette.border }]}>
          <Icon name="image-outline" size={32} color={palette.mutedForeground} />
        </View>
      )}
      <SendingFiles palette={palette} sending={sending} />
      {!disabled && (
        <ActionRow pairs>
          <Action
            palette={palette}
            icon="camera-outline"
            label={t(path ? 'mobile.safety.retake' : 'mobile.job.takePhoto')}
            onPress={() => void camera.open('camera', undefined, FILE_NAME)}
          />
          <Action
            palette={palette}
            icon="images-outline"
            label={t('mobile.job.choosePhoto')}
            onPress={() => void camera.open('library', undefined, FILE_NAME)}
          />
        </ActionRow>
      )}
    </Question>
  );
}

const styles = StyleSheet.create({
  photo: { width: '100%', height: 180, borderRadius: radius.md },
  missing: { alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
});
