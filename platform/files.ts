import { Directory, File, Paths } from 'expo-file-system';

/** The app's private documents area, with a "/" at its end. */
export const documentsFolder = Paths.document.uri.replace(/\/?$/, '/');

/** Where the camera, the pickers and the recorder leave what they made: the app works with copies. */
export const pickedFolders = ['ImagePicker', 'DocumentPicker', 'Audio'].map((name) =>
  Paths.join(Paths.cache, name),
);

export async function makeFolder(path: string): Promise<void> {
  new Directory(path).create({ intermediates: true, idempotent: true });
}

export async function fileExists(path: string): Promise<boolean> {
  return new File(path).exists;
}

export function readText(path: string): Promise<string> {
  return new File(path).text();
}

export async function writeText(path: string, text: string): Promise<void> {
  const file = new File(path);
  if (!file.exists) file.create();
  await file.write(text);
}

/**
 * Puts a text in the place of a file's old one. The draft holds all of it before the old one goes, so a phone
 * that dies half-way still has one of the two.
 */
export async function replaceText(path: string, draft: string, text: string): Promise<void> {
  await writeText(draft, text);
  await moveFile(draft, path);
}

export async function readBytes(path: string): Promise<Uint8Array> {
  return new File(path).bytes();
}

export async function copyFile(from: string, to: string): Promise<void> {
  await new File(from).copy(new File(to), { overwrite: true });
}

export async function moveFile(from: string, to: string): Promise<void> {
  await new File(from).move(new File(to), { overwrite: true });
}

/** An absent file is no error. */
export async function deleteFile(path: string): Promise<void> {
  const file = new File(path);
  if (file.exists) file.delete();
}

/** The paths of all files in the folder and in those inside it. */
export async function filesIn(path: string): Promise<string[]> {
  const folder = new Directory(path);
  if (!folder.exists) return [];
  const inside = folder.list().map((entry) => (entry instanceof File ? [entry.uri] : filesIn(entry.uri)));
  return (await Promise.all(inside)).flat();
}

export async function deleteFolder(path: string): Promise<void> {
  const folder = new Directory(path);
  if (folder.exists) folder.delete();
}
