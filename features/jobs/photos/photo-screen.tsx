import { useT } from '@/data/translation';
import { ReadPage, RecordScreen, usePalette } from '@/ui';
import { PhotoCanvas } from './photo-canvas';
import { useJobPhoto } from './photos';

/** One photo of a job, as large as the screen. */
export function JobPhotoScreen() {
  const t = useT();
  return <RecordScreen title={t('mobile.message.attachment')} permission="jobs:read" page={LoadedPhoto} />;
}

function LoadedPhoto({ id }: { id: string }) {
  const t = useT();
  const palette = usePalette();
  return (
    <ReadPage
      palette={palette}
      read={useJobPhoto(id)}
      couldNotLoad={t('mobile.jobPhoto.loadError')}
      missing={{ body: t('mobile.gone.photo') }}
    >
      {(photo) => <PhotoCanvas palette={palette} photo={photo} />}
    </ReadPage>
  );
}
