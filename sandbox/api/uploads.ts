import { z } from 'zod';
import type { Bucket } from '../storage';
import type { MemberCall } from './frame';

/** A file of a form. One that is missing is for the handler to refuse, in its own words. */
export const upload = z.instanceof(File).optional();

/** Stores a file of a job or another record, in the folder of its business, and gives its path. */
export async function keepFile(call: MemberCall, bucket: Bucket, record: { id: string }, file: File) {
  const path = `${call.member.businessId}/${record.id}/${crypto.randomUUID()}`;
  const type = file.type || 'application/octet-stream';
  call.storage.put(bucket, path, { bytes: await file.bytes(), type });
  return path;
}
