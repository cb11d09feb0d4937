import { z } from 'zod';
import { message } from '@/i18n';
import { insertRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob, removeFromJob } from './job';
import { badRequest, Refusal } from './refusal';
import { keepFile, upload } from './uploads';

export const photoRoutes: Route[] = [
  ['POST', '/jobs/:jobId/photos', 'jobs:write', addPhoto],
  ['POST', '/jobs/:jobId/photos/:photoId/markup', 'jobs:write', addMarkup],
  ['DELETE', '/jobs/:jobId/photos/:photoId', 'jobs:write', deletePhoto],
];

const markup = z.object({ photo: upload, caption: z.string().optional() });
const newPhoto = markup.extend({ photoStage: z.enum(['before', 'during', 'after', 'other']) });

async function addPhoto(call: MemberCall) {
  const { photo, photoStage, caption } = await readBody(call, newPhoto);
  const job = await findJob(call);
  if (!photo) throw badRequest('errors.mobileApi.takePhotoFirst');
  const { id } = await insertRow(call.db, 'job_photos', {
    job_id: job.id,
    storage_path: await keepFile(call, 'job-photos', job, photo),
    photo_stage: photoStage,
    caption: caption?.trim() || null,
  });
  return { id };
}

/** What was drawn on a photo becomes a photo of its own; the original stays. */
async function addMarkup(call: MemberCall) {
  const { photo, caption } = await readBody(call, markup);
  const job = await findJob(call);
  if (!photo) throw badRequest('errors.jobs.nothingDrawn');
  const [row] = await call.db.query<{ id: string }>(
    `insert into job_photos (job_id, storage_path, photo_stage, caption)
     select job_id, $3, photo_stage, coalesce($4, caption) from job_photos where id = $1 and job_id = $2
     returning id`,
    [call.id('photoId'), job.id, await keepFile(call, 'job-photos', job, photo), caption?.trim() || null],
  );
  if (!row) throw photoGone();
  return row;
}

async function deletePhoto(call: MemberCall) {
  const gone = await removeFromJob(call, 'job_photos', 'photoId');
  if (!gone) throw photoGone();
  call.storage.remove('job-photos', gone.storage_path);
}

const photoGone = () => new Refusal(404, message('errors.jobs.photoGone'));
