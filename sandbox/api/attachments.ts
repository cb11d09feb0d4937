import { z } from 'zod';
import { insertRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob, removeFromJob } from './job';
import { badRequest } from './refusal';
import { keepFile, upload } from './uploads';

export const attachmentRoutes: Route[] = [
  ['POST', '/jobs/:jobId/attachments', 'jobs:write', addAttachment],
  ['DELETE', '/jobs/:jobId/attachments/:attachmentId', 'jobs:write', deleteAttachment],
];

const newAttachment = z.object({
  media: upload,
  name: z.string().optional(),
  kind: z.literal('document').optional(),
});

async function addAttachment(call: MemberCall) {
  const { media, name, kind } = await readBody(call, newAttachment);
  const job = await findJob(call);
  if (!media) throw badRequest(kind ? 'errors.common.chooseFile' : 'errors.jobs.choosePhotoOrVideo');
  const { id } = await insertRow(call.db, 'job_attachments', {
    job_id: job.id,
    name: name?.trim() || media.name,
    storage_path: await keepFile(call, 'job-attachments', job, media),
    content_type: media.type || null,
  });
  return { id };
}

async function deleteAttachment(call: MemberCall) {
  const gone = await removeFromJob(call, 'job_attachments', 'attachmentId');
  if (gone) call.storage.remove('job-attachments', gone.storage_path);
}
