import type { QueryKey } from '@tanstack/react-query';
import { translateNow } from '@/i18n';
import { apiUpload, fileToUploadPart } from './api';
import { supabase } from './backend';
import { forgetFile, isKeptFile, keepFile } from './file-store';
import { createLine } from './in-turn';
import { keepValue } from './kept-value';
import { newOperationId } from './operation-ids';
import { canBeSentLater, failureText, refreshAfterWrite, stayOfOwner } from './outbox';
import { storedSession } from './stored-session';

export interface PickedFile {
  uri: string;
  name: string;
  mimeType: string;
}

/** Where a file goes, told so that another run of the app can still send it. */
export interface Destination {
  path: string;
  /** The form's field for the file itself. */
  part: string;
  fields: Record<string, string>;
  /** Milliseconds. */
  limit: number;
  /** What shows the file once it is there. */
  refresh: QueryKey[];
  /** The record that comes of it, for a file that must not arrive twice. */
  makes?: MadeRecord;
}

/** Told by its content, since its id is the service's to give. */
interface MadeRecord {
  table: 'job_attachments' | 'job_expenses' | 'vehicle_files';
  match: Record<string, string | number>;
}

export interface SendingFile extends PickedFile {
  id: string;
  userId: string;
  record: string;
  to: Destination;
  status: 'waiting' | 'sending' | 'failed';
  /** Why it failed, in the language of then. */
  error?: string;
  /** The ids of such records that were there before an attempt that has had no answer. */
  before?: string[];
}

type Files = readonly SendingFile[];

/** Files on their way to the service: those that don't wait for a signal in the outbox. */
export const sendingFiles = keepValue<Files>('sending-files', [], {
  afterRestart: (stored) =>
    stored.map((file) =>
      file.status === 'sending'
        ? { ...file, status: 'failed', error: translateNow('mobile.queue.interrupted') }
        : file,
    ),
});

const find = (id: string) => sendingFiles.now().find((file) => file.id === id);

const update = (id: string, change: Partial<SendingFile>) =>
  sendingFiles.edit((all) => all.map((file) => (file.id === id ? { ...file, ...change } : file)));

/** Tells once the phone keeps the file by itself, and in the end whether it has arrived. */
export async function sendFile(
  picked: PickedFile,
  place: Pick<SendingFile, 'userId' | 'record' | 'to'>,
  onKept?: () => void,
): Promise<boolean> {
  const id = newOperationId();
  const uri = await keepFile(picked.uri, picked.name, `file-${id}`).catch((error) => {
    // A phone without room for a copy can still send what was picked, unless a draft is about to let go of it.
    if (isKeptFile(picked.uri)) throw error;
    return picked.uri;
  });
  sendingFiles.edit((all) => [...all, { ...picked, ...place, id, uri, status: 'waiting' }]);
  await sendingFiles.save();
  onKept?.();
  return sendInTurn(id);
}

export function sendFileAgain(id: string): Promise<boolean> {
  update(id, { status: 'waiting', error: undefined });
  return sendInTurn(id);
}

export async function dropFile(id: string): Promise<void> {
  const file = find(id);
  sendingFiles.edit((all) => all.filter((other) => other.id !== id));
  if (file && isKeptFile(file.uri)) await forgetFile(file.uri);
}

/** Sends what an earlier run of the app, or an ended session, has left waiting. */
export async function sendWaitingFiles(): Promise<void> {
  await sendingFiles.load();
  for (const { id, status } of sendingFiles.now()) if (status === 'waiting') void sendInTurn(id);
}

/** One after the other: together they would only be slower, and fail together. */
const line = createLine();
const inLine = new Map<string, Promise<boolean>>();

function sendInTurn(id: string): Promise<boolean> {
  const known = inLine.get(id);
  if (known) return known;
  const sending = line(() => attempt(id)).finally(() => inLine.delete(id));
  inLine.set(id, sending);
  return sending;
}

async function attempt(id: string): Promise<boolean> {
  const signal = stayOfOwner();
  const file = find(id);
  const session = await storedSession();
  if (file?.status !== 'waiting' || session?.user.id !== file.userId) return false;
  update(id, { status: 'sending' });
  await sendingFiles.save();
  const { path, part, fields, limit, refresh } = file.to;
  try {
    if (!(await hasArrived(file)))
      await apiUpload(path, { ...fields, [part]: fileToUploadPart(file) }, limit, { signal });
  } catch (error) {
    const isOpen = canBeSentLater(error);
    update(id, { status: 'failed', error: failureText(error), ...(!isOpen && { before: undefined }) });
    return false;
  }
  await dropFile(id);
  refreshAfterWrite(refresh);
  return true;
}

/** Looks, before the file goes out, whether an attempt without an answer was one that succeeded. */
async function hasArrived({ id, to: { makes }, before }: SendingFile): Promise<boolean> {
  if (!makes) return false;
  const { data, error } = await supabase.from(makes.table).select('id').match(makes.match);
  if (error) throw error;
  const there = data.map((record) => record.id);
  if (before) return there.some((record) => !before.includes(record));
  update(id, { before: there });
  await sendingFiles.save();
  return false;
}

/** How many the user has there, of all or of those whose places' names begin so. */
export async function countSendingFiles(userId: string, place = ''): Promise<number> {
  await sendingFiles.load();
  return sendingFiles.now().filter((file) => file.userId === userId && file.record.startsWith(place)).length;
}

/** What was picked for a record goes with it: such places end in its id. */
export function forgetFilesOn(recordId: string): void {
  for (const { id, record } of sendingFiles.now()) if (record.endsWith(`:${recordId}`)) void dropFile(id);
}

export async function forgetSendingFiles(userId: string): Promise<void> {
  await sendingFiles.load();
  const left = sendingFiles.now().filter((file) => file.userId === userId);
  await Promise.all(left.map(({ id }) => dropFile(id)));
  await sendingFiles.save();
}
