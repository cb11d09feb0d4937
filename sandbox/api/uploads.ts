import { z } from 'zod';
import type { Bucket } from '../storage';
import type { MemberCall } from './frame';
import type { JobRow } from './job';

/** A file of a form. One that is missing is for the handler to refuse, in its own words. */
export const upload = z.instanceof(File).optional();

/** Stores a file of the job, in the folder of its business, and gives its path. */
export async function keepFile(call: MemberCall, bucket: Bucket, job: Pick<JobRow, 'id'>, file: File) {
  const path = `${call.member.businessId}/${job.id}/${crypto.randomUUID()}`;
  const type = file.type || 'application/octet-stream';
  call.storage.put(bucket, path, { bytes: await file.bytes(), type });
  return path;
}
