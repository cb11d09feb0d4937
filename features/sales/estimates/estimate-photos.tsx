import { Text } from 'react-native';
import { useFileSending } from '@/data/sending/use-file-sending';
import { useT } from '@/data/translation';
import {
  Action,
  ActionRow,
  Card,
  confirmDestructive,
  describeError,
  ErrorText,
  type Palette,
  PhotoStrip,
  SendingFileRow,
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
  const camera = useCamera({
    place: upload.place,
    why: 'mobile.estimate.photosWhy',
    onShot: (photo) => void sending.send(photo),
  });
  const stuck = sending.files.filter(({ status }) => status !== 'sending');

  const words = { label: t('mobile.job.photos'), removeLabel: t('mobile.estimate.deletePhoto') };
  const photos = [
    ...sending.files.map(({ id, uri, status }) => ({
      ...words,
      id,
      uri,
      cacheKey: id,
      busy: status === 'sending',
    })),
    ...estimate.photos.map(({ id, url, path }) => ({
      ...words,
      id,
      uri: url,
      cacheKey: path,
      busy: remove.isPending && remove.variables === id,
    })),
  ];
  const askToRemove = (id: string) =>
    confirmDestructive({
      title: t('mobile.estimate.deletePhoto'),
      message: t('mobile.estimate.deletePhotoBody'),
      cancelLabel: t('mobile.common.keep'),
      onConfirm: () => (stuck.some((file) => file.id === id) ? sending.drop(id) : remove.mutate(id)),
    });

  return (
    <Card palette={palette} title={t('mobile.job.photos')}>
      {photos.length > 0 ? (
        <PhotoStrip
          palette={palette}
          photos={photos}
          onRemove={canWrite ? ({ id }) => askToRemove(id) : undefined}
        />
      ) : (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('jobs.photos.emptyState')}</Text>
      )}
      {stuck.map(
        ({ id, status, error }) =>
          error && (
            <SendingFileRow
              key={id}
              palette={palette}
              status={status}
              error={error}
              onTryAgain={() => sending.tryAgain(id)}
              onRemove={() => sending.drop(id)}
            />
          ),
      )}
      <ErrorText palette={palette} message={remove.error && describeError(remove.error)} />
      {canWrite && (
        <ActionRow pairs>
          <Action
            palette={palette}
            icon="camera-outline"
            label={t('mobile.job.takePhoto')}
            onPress={() => void camera.open('camera', undefined, 'estimate.jpg')}
          />
          <Action
            palette={palette}
            icon="images-outline"
            label={t('common.upload')}
            onPress={() => void camera.open('library', undefined, 'estimate.jpg')}
          />
        </ActionRow>
      )}
    </Card>
  );
}
