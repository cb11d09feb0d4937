import { z } from 'zod';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob } from './job';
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
  const [row] = await call.db.query<{ id: string }>(
    `insert into job_attachments (job_id, name, storage_path, content_type) values ($1, $2, $3, $4) returning id`,
    [
      job.id,
      name?.trim() || media.name,
      await keepFile(call, 'job-attachments', job, media),
      media.type || null,
    ],
  );
  return row;
}

async function deleteAttachment(call: MemberCall) {
  const job = await findJob(call);
  const [gone] = await call.db.query<{ storage_path: string }>(
    `delete from job_attachments where id = $1 and job_id = $2 returning storage_path`,
    [call.id('attachmentId'), job.id],
  );
  if (gone) call.storage.remove('job-attachments', gone.storage_path);
  return undefined;
}
