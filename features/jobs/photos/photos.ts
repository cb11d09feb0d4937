import { useMutation, useQuery } from '@tanstack/react-query';
import { apiDelete } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, supabase } from '@/data/backend';
import { isRowId } from '@/data/operation-ids';
import { performOrQueue } from '@/data/outbox';
import { touchedBy } from '@/data/reading/data-sets';
import { signedLinks } from '@/data/reading/signed-links';
import { type PickedFile, useFileSending, useUnsentFiles } from '@/data/sending/use-file-sending';
import { useWrite } from '@/data/sending/use-write';
import { stayOfMember } from '@/data/session/signed-in';
import { MINUTE_MS } from '@/rules';
import { type PhotoStage, photoStage } from './photo-stages';

export interface JobPhoto {
  id: string;
  caption: string | null;
  stage: PhotoStage;
  /** ISO 8601. */
  createdAt: string;
  /** Where it lies in the store: stays the same when its link changes. */
  path: string;
  url: string | null;
}

const MOST_PHOTOS = 60;
/** The links last an hour. */
const FRESH = 30 * MINUTE_MS;
const COLUMNS = 'id, job_id, storage_path, caption, photo_stage, created_at';

const jobPhotosKey = (jobId: string) => ['job-photos', jobId] as const;

/** The newest photos of the job, newest first. */
export function useJobPhotos(jobId: string) {
  return useQuery({
    queryKey: jobPhotosKey(jobId),
    queryFn: () => fetchJobPhotos(jobId),
    enabled: jobId !== '',
    staleTime: FRESH,
  });
}

async function fetchJobPhotos(jobId: string): Promise<JobPhoto[]> {
  const data = await supabase
    .from('job_photos')
    .select(COLUMNS)
    .eq('job_id', jobId)
    .order('created_at', { ascending: false })
    .order('id')
    .limit(MOST_PHOTOS)
    .then(dataOf);
  return withLinks(data);
}

interface PhotoRow {
  id: string;
  storage_path: string;
  caption: string | null;
  photo_stage: string | null;
  created_at: string;
}

async function withLinks(rows: PhotoRow[]): Promise<JobPhoto[]> {
  const paths = rows.map((row) => row.storage_path);
  const links = await signedLinks('job-photos', paths);
  return rows.map((row) => ({
    id: row.id,
    caption: row.caption,
    stage: photoStage(row.photo_stage).key,
    createdAt: row.created_at,
    path: row.storage_path,
    url: links.get(row.storage_path) ?? null,
  }));
}

/** One photo; null when it is no longer on its job. */
export function useJobPhoto(photoId: string) {
  return useQuery({
    queryKey: ['job-photo', photoId],
    queryFn: () => fetchJobPhoto(photoId),
    enabled: photoId !== '',
    staleTime: FRESH,
  });
}

async function fetchJobPhoto(photoId: string): Promise<(JobPhoto & { jobId: string }) | null> {
  if (!isRowId(photoId)) return null;
  const data = await supabase.from('job_photos').select(COLUMNS).eq('id', photoId).maybeSingle().then(dataOf);
  if (!data) return null;
  const [photo] = await withLinks([data]);
  return photo ? { ...photo, jobId: data.job_id } : null;
}

interface NewPhoto extends PickedFile {
  stage: PhotoStage;
}

/** Sends a photo, or keeps it on the phone until there is a signal. */
const useUploadJobPhoto = (jobId: string) =>
  useMutation({
    mutationFn: ({ uri, name, mimeType, stage }: NewPhoto) =>
      performOrQueue({
        kind: 'job-photo',
        jobId,
        labelKey: photoStage(stage).queueKey,
        payload: { jobId, uri, fileName: name, mimeType, stage },
      }),
  });

const photosPath = (jobId: string) => `/api/mobile/jobs/${pathId(jobId)}/photos`;

/** Takes the job's new photos. One that is refused stays on the phone until it is sent again or removed. */
export function useAddJobPhotos(jobId: string) {
  const { mutateAsync: upload } = useUploadJobPhoto(jobId);
  const refused = useFileSending({
    place: `job-photos:${jobId}`,
    path: photosPath(jobId),
    part: 'photo',
    refresh: touchedBy('job-photo', jobId),
    makes: () => anyPhotoOf(jobId),
  });
  return {
    refused,
    async add(photo: PickedFile, stage: PhotoStage) {
      const stay = stayOfMember();
      await upload({ ...photo, stage }).catch((reason) => {
        // Nothing stays on the phone of somebody who has signed out meanwhile.
        if (!stay.aborted) return refused.keepRefused(photo, { photoStage: stage }, reason);
      });
    },
  };
}

/** Nothing tells whose a photo is. */
const anyPhotoOf = (jobId: string) => ({ table: 'job_photos', match: { job_id: jobId } }) as const;

const photoPath = (jobId: string, photoId: string) => `${photosPath(jobId)}/${pathId(photoId)}`;

export const useDeleteJobPhoto = (jobId: string) =>
  useWrite({
    changes: 'job-photo',
    id: jobId,
    write: (photoId: string) => apiDelete(photoPath(jobId, photoId)),
  });

const markupsOf = (jobId: string) => `job-markups:${jobId}` as const;

/** What was drawn on the job's photos and the service has not got. */
export const useUnsentMarkups = (jobId: string) => useUnsentFiles(markupsOf(jobId));

/** What was drawn on a photo becomes a photo of its own. Until it has arrived the phone keeps it. */
export const useSendMarkup = (jobId: string, photoId: string) =>
  useFileSending({
    place: markupsOf(jobId),
    path: `${photoPath(jobId, photoId)}/markup`,
    part: 'photo',
    refresh: touchedBy('job-photo', jobId),
    makes: () => anyPhotoOf(jobId),
  }).send;
