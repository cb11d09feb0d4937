import type { QueryKey } from '@tanstack/react-query';
import { translateNow } from '@/i18n';
import { answerWithin } from '../answer-within';
import { ApiError, apiPost, apiUpload, fileToUploadPart } from '../api';
import { pathId } from '../api-path';
import { checkInserted, supabase } from '../backend';
import { isRowId } from '../operation-ids';
import { type Change, touchedBy } from '../reading/data-sets';
import { answerChecklist, answerSafetyForm } from './answers';
import { clockOut, switchTime } from './clock';
import { isForGoneJob } from './gone-job';
import type { OperationKind, OperationPayloads } from './item';

const PHOTO_LIMIT = 120_000;
/** An answer that breaks off half-way may never end; the writes behind it must not wait for that. */
const LONGEST_OPERATION = 180_000;

type Operation<Kind extends OperationKind> = (
  payload: OperationPayloads[Kind],
  id: string,
  signal: AbortSignal,
) => Promise<unknown>;

/**
 * The eight writes that can wait for a signal. Each may run again after an attempt whose answer was lost,
 * always with the same id, and then changes nothing twice.
 */
const operations: { [Kind in OperationKind]: Operation<Kind> } = {
  'job-stage': ({ jobId, stageKey, expectedStageKey }, id, signal) =>
    apiPost(
      `/api/mobile/jobs/${pathId(jobId)}/stage`,
      { stageKey, ...(expectedStageKey && { expectedStageKey }) },
      { idempotencyKey: id, signal },
    ),
  'job-signature': ({ jobId, role, name, signatureData }, id, signal) =>
    apiPost(
      `/api/mobile/jobs/${pathId(jobId)}/signature`,
      { role, name, signatureData },
      { idempotencyKey: id, signal },
    ),
  'job-photo': uploadPhoto,
  'job-note': addNote,
  'checklist-item': (payload, _id, signal) => answerChecklist(payload, signal),
  'safety-field': (payload, _id, signal) => answerSafetyForm(payload, signal),
  'time-switch': switchTime,
  'time-clock-out': (payload, _id, signal) => clockOut(payload, signal),
};

/** The signal ends the write together with its member's stay: nothing more of it goes out under another one. */
export async function performOperation<Kind extends OperationKind>(
  kind: Kind,
  payload: OperationPayloads[Kind],
  id: string,
  signal: AbortSignal,
): Promise<void> {
  // What another build of the app has stored may name a kind that this one lacks.
  if (!Object.hasOwn(operations, kind)) throw new Error(`No such operation: ${kind}`);
  const done = operations[kind](payload, id, signal).then(() => true);
  if (await answerWithin(LONGEST_OPERATION, done, false)) return;
  const messageKey = 'mobile.errors.timedOut';
  throw new ApiError(0, translateNow(messageKey), { messageKey });
}

async function uploadPhoto(
  payload: OperationPayloads['job-photo'],
  id: string,
  signal: AbortSignal,
): Promise<void> {
  const { jobId, uri, fileName, mimeType, stage, caption } = payload;
  const form = {
    photo: fileToUploadPart({ uri, name: fileName, mimeType }),
    photoStage: stage,
    caption: caption?.trim() || undefined,
  };
  const options = { idempotencyKey: id, signal };
  await apiUpload(`/api/mobile/jobs/${pathId(jobId)}/photos`, form, PHOTO_LIMIT, options);
}

async function addNote(note: OperationPayloads['job-note'], id: string, signal: AbortSignal): Promise<void> {
  const row = {
    ...(isRowId(id) && { id }),
    job_id: note.jobId,
    business_id: note.businessId,
    author_id: note.authorId,
    author_name: note.authorName,
    body: note.body,
  };
  const inserted = await supabase.from('job_notes').insert(row).abortSignal(signal);
  if (await isForGoneJob(inserted.error, note.jobId, signal)) {
    const messageKey = 'errors.jobs.gone';
    throw new ApiError(404, translateNow(messageKey), { messageKey });
  }
  checkInserted(inserted);
}

const changes: Record<OperationKind, Change> = {
  'job-stage': 'job',
  'job-note': 'job-note',
  'checklist-item': 'job-checklist',
  'safety-field': 'job-safety-form',
  'job-photo': 'job-photo',
  'job-signature': 'job-signature',
  'time-switch': 'time',
  'time-clock-out': 'time',
};

/** The cached queries that such a write leaves out of date; a key stands for all that begin with it. */
export const queriesTouchedBy = (kind: OperationKind, jobId?: string): QueryKey[] =>
  touchedBy(changes[kind], jobId);
