import { Directory, File, Paths } from 'expo-file-system';

/** Writes a new file into a folder that the member picks, and gives its address; null when they decline. */
export async function saveIntoFolder(
  name: string,
  mimeType: string,
  content: string | Uint8Array,
): Promise<string | null> {
  const folder = await pickFolder();
  if (!folder) return null;
  const file = folder.createFile(name, mimeType);
  await file.write(content);
  return file.uri;
}

const pickFolder = () =>
  Directory.pickDirectoryAsync().catch((error: unknown) => {
    if (error instanceof Error && /cancel/i.test(`${'code' in error ? error.code : ''} ${error.message}`))
      return null;
    throw error;
  });

/** What the link leads to; an answer that is no success throws. The link carries its own authority. */
export async function download(url: string): Promise<Uint8Array> {
  const draft = new File(Paths.cache, `download-${Date.now()}`);
  try {
    await File.downloadFileAsync(url, draft);
    return await draft.bytes();
  } finally {
    if (draft.exists) draft.delete();
  }
}
