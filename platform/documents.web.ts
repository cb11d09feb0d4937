import { chooseFile } from './choose-file';
import type { PickedDocument } from './documents';

export const canPickDocuments = (): boolean => true;

export async function pickDocument(): Promise<PickedDocument | null> {
  const file = await chooseFile({});
  return (
    file && {
      uri: URL.createObjectURL(file),
      name: file.name || 'document',
      mimeType: file.type || 'application/octet-stream',
    }
  );
}
