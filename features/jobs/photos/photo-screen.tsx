import { useLocalSearchParams } from 'expo-router';
import { useT } from '@/data/translation';
import { PermittedScreen, ReadPage, usePalette } from '@/ui';
import { PhotoCanvas } from './photo-canvas';
import { useJobPhoto } from './photos';

/** One photo of a job, as large as the screen. */
export function JobPhotoScreen() {
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <PermittedScreen title={t('mobile.message.attachment')} permission="jobs:read">
      <LoadedPhoto key={id} id={id} />
    </PermittedScreen>
  );
}

function LoadedPhoto({ id }: { id: string }) {
  const t = useT();
  const palette = usePalette();
  const couldNotLoad = t('mobile.jobPhoto.loadError');
  return (
    <ReadPage
      palette={palette}
      read={useJobPhoto(id)}
      couldNotLoad={couldNotLoad}
      missing={{ title: couldNotLoad, body: t('mobile.gone.photo') }}
    >
      {(photo) => <PhotoCanvas palette={palette} photo={photo} />}
    </ReadPage>
  );
}
