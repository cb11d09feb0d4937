import { z } from 'zod';
import { message } from '@/i18n';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob } from './job';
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
  const [row] = await call.db.query<{ id: string }>(
    `insert into job_photos (job_id, storage_path, photo_stage, caption) values ($1, $2, $3, $4) returning id`,
    [job.id, await keepFile(call, 'job-photos', job, photo), photoStage, caption?.trim() || null],
  );
  return row;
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
  const job = await findJob(call);
  const [photo] = await call.db.query<{ storage_path: string }>(
    `delete from job_photos where id = $1 and job_id = $2 returning storage_path`,
    [call.id('photoId'), job.id],
  );
  if (!photo) throw photoGone();
  call.storage.remove('job-photos', photo.storage_path);
  return undefined;
}

const photoGone = () => new Refusal(404, message('errors.jobs.photoGone'));
