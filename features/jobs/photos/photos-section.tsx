import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { useUnsentWrites } from '@/data/outbox';
import { useT } from '@/data/translation';
import {
  Action,
  ActionRow,
  ChoiceTile,
  confirmDestructive,
  describeError,
  ErrorText,
  type Palette,
  PhotoStrip,
  ReadSection,
  Section,
  SendingFiles,
  touch,
  type,
  useCamera,
} from '@/ui';
import { PHOTO_STAGES, type PhotoStage, photoStage } from './photo-stages';
import { type JobPhoto, useAddJobPhotos, useDeleteJobPhoto, useJobPhotos, useUnsentMarkups } from './photos';

interface JobPhotosProps {
  jobId: string;
  canWrite: boolean;
  palette: Palette;
}

/** What the site looked like before, during and after the work. */
export function JobPhotos({ jobId, canWrite, palette }: JobPhotosProps) {
  const t = useT();
  const photos = useJobPhotos(jobId);
  const markups = useUnsentMarkups(jobId);
  const waiting = useUnsentWrites('job-photo', jobId).length;
  const quiet = [type.body, { color: palette.mutedForeground }];
  return (
    <Section palette={palette} title={t('mobile.job.photos')}>
      {canWrite && <TakePhotos palette={palette} jobId={jobId} />}
      <SendingFiles
        palette={palette}
        sending={markups}
        nameOf={({ to: { fields } }) => fields.caption ?? t('jobs.photos.markupTitle')}
      />
      {waiting > 0 && (
        <Text role="status" style={quiet}>
          {t('mobile.settings.waitingCount', { count: waiting })}
        </Text>
      )}
      <ReadSection palette={palette} read={photos}>
        {(list) =>
          list.length > 0 ? (
            <TakenPhotos palette={palette} jobId={jobId} photos={list} canWrite={canWrite} />
          ) : (
            waiting === 0 && <Text style={quiet}>{t('customers.detail.photos.empty')}</Text>
          )
        }
      </ReadSection>
    </Section>
  );
}

function TakePhotos({ jobId, palette }: { jobId: string; palette: Palette }) {
  const t = useT();
  const [stage, setStage] = useState<PhotoStage>('before');
  const { add, refused } = useAddJobPhotos(jobId);
  const camera = useCamera<PhotoStage>({
    place: `job-photos:${jobId}`,
    why: 'mobile.jobPhotos.permissionHint',
    onShot: (file, of) => void add(file, of),
  });
  const open = (source: 'camera' | 'library') => void camera.open(source, stage, `photo-${stage}.jpg`);
  return (
    <View style={{ gap: touch.gap }}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: touch.gap }}>
        {PHOTO_STAGES.map(({ key, labelKey }) => (
          <ChoiceTile
            key={key}
            palette={palette}
            label={t(labelKey)}
            selected={key === stage}
            onPress={() => setStage(key)}
          />
        ))}
      </View>
      <ActionRow pairs>
        <Action
          palette={palette}
          icon="camera-outline"
          label={t('mobile.job.takePhoto')}
          onPress={() => open('camera')}
        />
        <Action
          palette={palette}
          icon="images-outline"
          label={t('mobile.job.choosePhoto')}
          onPress={() => open('library')}
        />
      </ActionRow>
      <SendingFiles
        palette={palette}
        sending={refused}
        nameOf={({ to: { fields } }) => t(photoStage(fields.photoStage ?? null).queueKey)}
      />
    </View>
  );
}

interface TakenPhotosProps extends JobPhotosProps {
  photos: readonly JobPhoto[];
}

function TakenPhotos({ jobId, photos, canWrite, palette }: TakenPhotosProps) {
  const t = useT();
  const router = useRouter();
  const deletion = useDeleteJobPhoto(jobId);

  function confirm(id: string) {
    const photo = photos.find((each) => each.id === id);
    if (!photo) return;
    confirmDestructive({
      title: t('mobile.job.deletePhotoConfirm'),
      message: photo.caption ?? t(photoStage(photo.stage).bodyKey),
      cancelLabel: t('mobile.common.keep'),
      onConfirm: () => deletion.mutate(id),
    });
  }

  return (
    <>
      <ErrorText palette={palette} message={deletion.error && describeError(deletion.error)} />
      <PhotoStrip
        palette={palette}
        photos={photos.map(({ id, url, path, stage }) => {
          const { labelKey, openKey, deleteKey } = photoStage(stage);
          return {
            id,
            uri: url,
            cacheKey: path,
            label: t(openKey),
            note: t(labelKey),
            removeLabel: t(deleteKey),
            busy: deletion.isPending && deletion.variables === id,
          };
        })}
        onPress={({ id }) => router.push(`/job/photo/${id}`)}
        onRemove={canWrite ? ({ id }) => confirm(id) : undefined}
      />
    </>
  );
}
