import { download, saveIntoFolder } from '@/platform/save-file';
import { firstUnits } from '@/rules';
import { keyedError } from './keyed-error';

/** The member declined the folder picker: there is nothing to tell them. */
export class SaveCancelled extends Error {
  override name = 'SaveCancelled';

  constructor() {
    super('Cancelled');
  }
}

/** Writes the text into a folder that the member picks, and gives the new file's address. */
export const saveTextFile = (fileName: string, mimeType: string, text: string): Promise<string> =>
  save(fileName, mimeType, text);

/** The same with what a link leads to. They pick a folder only for a file that arrived. */
export async function saveRemoteFile(url: string, fileName: string, mimeType: string): Promise<string> {
  const content = await download(url).catch(() => {
    throw keyedError('mobile.saveFile.failed', 'That file could not be downloaded. Try again in a moment.');
  });
  return save(fileName, mimeType, content);
}

async function save(...file: Parameters<typeof saveIntoFolder>): Promise<string> {
  const address = await saveIntoFolder(...file);
  if (address === null) throw new SaveCancelled();
  return address;
}

const LONGEST_NAME = 60;

/** A name that every folder takes, made of one that a member typed. */
export const safeFileName = (text: string, fallback: string): string =>
  firstUnits(text.replace(/[^\p{L}\p{N} ._-]/gu, '').trim(), LONGEST_NAME) || fallback;
