import { useState } from 'react';
import { describeError } from '@/data/describe-error';
import { keepForDraft, useDraft } from '@/data/drafts';
import { newOperationId } from '@/data/operation-ids';
import { stayOfOwner } from '@/data/outbox';
import { type NewPhoto, useUploadJobPhoto } from './photos';

interface RefusedPhoto extends NewPhoto {
  /** Why the service didn't take it, in the language of then. */
  error: string;
}

/** Takes the job's new photos. One that is refused stays on the phone until it is sent again or removed. */
export function useAddJobPhotos(jobId: string) {
  const { mutateAsync: upload } = useUploadJobPhoto(jobId);
  const refused = useDraft<RefusedPhoto[]>({ record: `job-photos:${jobId}`, initial: [] });
  const [underWay, setUnderWay] = useState<readonly string[]>([]);
  const drop = (id: string) => refused.change((photos) => photos.filter((photo) => photo.id !== id));

  return {
    refused: refused.value,
    isUnderWay: (id: string) => underWay.includes(id),
    drop,
    async add(photo: Omit<NewPhoto, 'id'>) {
      const added = { ...photo, id: newOperationId() };
      const stay = stayOfOwner();
      try {
        await upload(added);
      } catch (reason) {
        // They have signed out meanwhile, and nothing of theirs stays on the phone.
        if (stay.aborted) return;
        const error = describeError(reason);
        const kept = await keepForDraft(added).catch(() => added);
        refused.change((photos) => [...photos, { ...kept, error }]);
      }
    },
    async tryAgain({ error: _, ...photo }: RefusedPhoto) {
      setUnderWay((ids) => [...ids, photo.id]);
      try {
        await upload(photo);
        drop(photo.id);
      } catch (reason) {
        const error = describeError(reason);
        refused.change((photos) =>
          photos.map((other) => (other.id === photo.id ? { ...other, error } : other)),
        );
      }
      setUnderWay((ids) => ids.filter((id) => id !== photo.id));
    },
  };
}
