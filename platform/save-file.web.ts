import { translateNow } from '@/i18n/translate';
import { ask } from './dialogs';

/** A browser has its own folder for downloads: the member is asked whether they want the file at all. */
export async function saveIntoFolder(
  name: string,
  mimeType: string,
  content: string | Uint8Array<ArrayBuffer>,
): Promise<string | null> {
  const answer = await ask(name, undefined, [
    { value: 'no', label: translateNow('common.cancel'), kind: 'cancel' },
    { value: 'save', label: translateNow('common.download') },
  ]);
  if (answer !== 'save') return null;
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([content], { type: mimeType }));
  link.download = name;
  link.click();
  setTimeout(URL.revokeObjectURL, 60_000, link.href);
  return name;
}

export async function download(url: string): Promise<Uint8Array<ArrayBuffer>> {
  const answer = await fetch(url);
  if (!answer.ok) throw new Error(`The download was answered with ${answer.status}`);
  return new Uint8Array(await answer.arrayBuffer());
}
