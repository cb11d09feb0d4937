import { filesIn, pickedFolders } from '@/platform/files';
import { filesOfApp, forgetFile, newCopies } from '../file-store';
import { loadOutbox } from '../outbox';
import { drafts } from './draft-store';
import { cameraErrand } from './left-shots';
import { sendingFiles } from './sending-files';

/** Copies are named after what they were made for; the rest are documents. */
const COPY = /\/(photo|draft|file)-[^/]+(\/[^/]+)?$/;

/** Deletes the copies that an earlier run made and died over, before it had written down what for. */
export async function sweepCopies(): Promise<void> {
  const files = await filesOfApp();
  // A document that was set aside may still name some.
  if (files.some((path) => path.includes('.unreadable-'))) return;
  await deleteUnused(files.filter((path) => COPY.test(path)));
}

/** Deletes what the camera, the pickers and the recorder have left. */
export async function sweepPicked(): Promise<void> {
  await deleteUnused((await Promise.all(pickedFolders.map(filesIn))).flat());
}

/** A phone without room for a copy sends what was picked, so that another member's may still be needed. */
async function deleteUnused(files: string[]): Promise<void> {
  await Promise.all([drafts.load(), sendingFiles.load(), cameraErrand.load()]);
  const documents = [
    await loadOutbox(),
    drafts.now(),
    sendingFiles.now(),
    cameraErrand.now(),
    [...newCopies],
  ];
  const needed = new Set<string>();
  JSON.stringify(documents, (_name, value) => {
    if (typeof value === 'string') needed.add(plain(value));
    return value;
  });
  await Promise.all(files.filter((path) => !needed.has(plain(path))).map(forgetFile));
}

/** The same file has several addresses: the phone writes blanks and umlauts now as they are, now as codes. */
function plain(address: string): string {
  const path = address.replace(/^file:\/*/, '/');
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}
