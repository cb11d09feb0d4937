import { StyleSheet, Text, View } from 'react-native';
import type { PickedFile } from '@/data/file-sending';
import { useT } from '@/data/translation';
import { Picture } from '@/platform/picture';
import {
  Icon,
  type IconName,
  type Palette,
  radius,
  SendingFiles,
  spacing,
  Touch,
  tintOn,
  touch,
  type,
  useCamera,
  useToast,
} from '@/ui';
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
  const sending = useAnswerSafetyFormPhoto(jobId, formId, field.id);
  const path = field.photoStoragePath;

  const camera = useCamera({
    record: placeOf(formId, field.id),
    why: 'mobile.safety.photosWhy',
    onShot: (photo) => void answer(photo),
  });

  async function answer(photo: PickedFile) {
    // The question has one photo: this one takes the place of those that could not be sent.
    for (const { id, status } of sending.files) if (status === 'failed') sending.drop(id);
    if (await sending.send(photo)) showToast({ title: t('mobile.safety.photoSaved'), variant: 'success' });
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
        <View style={styles.sources}>
          <Source
            palette={palette}
            icon="camera-outline"
            label={t(path ? 'mobile.safety.retake' : 'mobile.job.takePhoto')}
            onPress={() => void camera.open('camera', undefined, FILE_NAME)}
          />
          <Source
            palette={palette}
            icon="images-outline"
            label={t('mobile.job.choosePhoto')}
            onPress={() => void camera.open('library', undefined, FILE_NAME)}
          />
        </View>
      )}
    </Question>
  );
}

interface SourceProps {
  palette: Palette;
  icon: IconName;
  label: string;
  onPress: () => void;
}

/** One of the places that a photo can come from. */
function Source({ palette, icon, label, onPress }: SourceProps) {
  return (
    <Touch
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [styles.source, { borderColor: palette.border, opacity: pressed ? 0.7 : 1 }]}
    >
      <Icon name={icon} size={20} color={tintOn(palette, palette.primary)} />
      <Text style={[type.label, { flexShrink: 1, color: palette.foreground }]}>{label}</Text>
    </Touch>
  );
}

const styles = StyleSheet.create({
  photo: { width: '100%', height: 180, borderRadius: radius.md },
  missing: { alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  sources: { flexDirection: 'row', gap: touch.gap },
  source: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    minHeight: touch.min,
    paddingHorizontal: spacing.sm,
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
