import { z } from 'zod';
import { validateDocumentUpload, validateImageUpload, validateMediaUpload } from '@/rules';
import type { Bucket } from '../storage';
import type { MemberCall } from './frame';
import { Refusal } from './refusal';

/** A file of a form. One that is missing is for the handler to refuse, in its own words. */
export const upload = z.instanceof(File).optional();

const validateAttachment = async (file: File) => {
  const media = await validateMediaUpload(file);
  return media.ok ? media : validateDocumentUpload(file);
};

/** What the files of a bucket must be; photos where nothing else stands. */
const CHECKS: Partial<Record<Bucket, typeof validateAttachment>> = {
  'job-attachments': validateAttachment,
  'expense-receipts': validateDocumentUpload,
  'vehicle-files': validateDocumentUpload,
};

/** Stores a file of a job or another record, in the folder of its business, and gives its path. */
export async function keepFile(call: MemberCall, bucket: Bucket, record: { id: string }, file: File) {
  const check = await (CHECKS[bucket] ?? validateImageUpload)(file);
  if (!check.ok) throw new Refusal(400, check.error);
  const path = `${call.member.businessId}/${record.id}/${crypto.randomUUID()}`;
  call.storage.put(bucket, path, { bytes: await file.bytes(), type: check.value.contentType });
  return path;
}
