import type { ReactNode } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { type SendingFile, useFileSending } from '@/data/file-sending';
import { useT } from '@/data/translation';
import { Picture } from '@/platform/picture';
import {
  Button,
  Card,
  confirmDestructive,
  describeError,
  ErrorText,
  Icon,
  IconButton,
  type Palette,
  radius,
  spacing,
  touch,
  type,
  useCamera,
} from '@/ui';
import { type EstimateDetail, estimatePhotoUpload, useDeleteEstimatePhoto } from './estimate';

interface EstimatePhotosProps {
  palette: Palette;
  estimate: EstimateDetail;
  canWrite: boolean;
}

/** Pictures of what the estimate is about; those on their way to the service stand first. */
export function EstimatePhotos({ palette, estimate, canWrite }: EstimatePhotosProps) {
  const t = useT();
  const upload = estimatePhotoUpload(estimate.id);
  const sending = useFileSending(upload);
  const remove = useDeleteEstimatePhoto(estimate.id);
  const askToDelete = (photoId: string) =>
    confirmDestructive({
      title: t('mobile.estimate.deletePhoto'),
      message: t('mobile.estimate.deletePhotoBody'),
      cancelLabel: t('mobile.common.keep'),
      onConfirm: () => remove.mutate(photoId),
    });

  const camera = useCamera({
    record: `estimate-photos:${estimate.id}`,
    why: 'mobile.estimate.photosWhy',
    onShot: (photo) => void sending.send(photo),
  });

  const isEmpty = estimate.photos.length + sending.files.length === 0;
  return (
    <Card palette={palette} title={t('mobile.job.photos')}>
      {isEmpty ? (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('jobs.photos.emptyState')}</Text>
      ) : (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.strip}>
          {sending.files.map((file) => (
            <Square key={file.id} palette={palette} uri={file.uri} cacheKey={file.id}>
              {file.status !== 'failed' && <ActivityIndicator color={palette.foreground} />}
            </Square>
          ))}
          {estimate.photos.map(({ id, path, url }) => (
            <Square key={id} palette={palette} uri={url} cacheKey={path}>
              {canWrite && (
                <IconButton
                  palette={palette}
                  icon="close-circle"
                  color={palette.foreground}
                  label={t('mobile.estimate.deletePhoto')}
                  busy={remove.isPending}
                  style={styles.corner}
                  onPress={() => askToDelete(id)}
                />
              )}
            </Square>
          ))}
        </ScrollView>
      )}
      {sending.files
        .filter(({ status }) => status === 'failed')
        .map((file) => (
          <FailedPhoto
            key={file.id}
            palette={palette}
            file={file}
            onTryAgain={() => sending.tryAgain(file.id)}
            onDrop={() => sending.drop(file.id)}
          />
        ))}
      <ErrorText palette={palette} message={remove.error && describeError(remove.error)} />
      {canWrite && (
        <View style={styles.buttons}>
          <Button
            variant="quiet"
            size="small"
            palette={palette}
            label={t('mobile.job.takePhoto')}
            style={styles.button}
            onPress={() => void camera.open('camera')}
          />
          <Button
            variant="quiet"
            size="small"
            palette={palette}
            label={t('common.upload')}
            style={styles.button}
            onPress={() => void camera.open('library')}
          />
        </View>
      )}
    </Card>
  );
}

interface SquareProps {
  palette: Palette;
  /** Null when the picture can't be opened. */
  uri: string | null;
  cacheKey: string;
  children: ReactNode;
}

function Square({ palette, uri, cacheKey, children }: SquareProps) {
  const t = useT();
  return (
    <View style={[styles.square, { borderColor: palette.border, backgroundColor: palette.muted }]}>
      {uri ? (
        <Picture uri={uri} cacheKey={cacheKey} label={t('mobile.job.photos')} style={styles.picture} />
      ) : (
        <Icon name="image-outline" size={28} color={palette.mutedForeground} />
      )}
      <View style={styles.over}>{children}</View>
    </View>
  );
}

interface FailedPhotoProps {
  palette: Palette;
  file: SendingFile;
  onTryAgain: () => void;
  onDrop: () => void;
}

function FailedPhoto({ palette, file, onTryAgain, onDrop }: FailedPhotoProps) {
  const t = useT();
  return (
    <View style={{ gap: spacing.xs }}>
      <ErrorText palette={palette} message={file.error} />
      <View style={styles.buttons}>
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('common.errorPage.retry')}
          style={styles.button}
          onPress={onTryAgain}
        />
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('mobile.waiting.discard')}
          style={styles.button}
          onPress={onDrop}
        />
      </View>
    </View>
  );
}

const SIZE = 96;

const styles = StyleSheet.create({
  strip: { gap: spacing.sm },
  square: {
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: radius.md,
    overflow: 'hidden',
  },
  picture: { width: SIZE, height: SIZE },
  over: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  corner: { position: 'absolute', top: 0, right: 0, width: touch.min, height: touch.min },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
});
