import { requireOptionalNativeModule } from 'expo';
import { onErrand } from './errand';

/** A copy of the file that the member chose, in the app's own cache. */
export interface PickedDocument {
  uri: string;
  name: string;
  mimeType: string;
}

/** An app that was updated over the air may run in a build without the picker. */
export const canPickDocuments = (): boolean => requireOptionalNativeModule('ExpoDocumentPicker') !== null;

/** Any file from the phone; null when the member comes back without one. */
export async function pickDocument(): Promise<PickedDocument | null> {
  if (!canPickDocuments()) return null;
  const { getDocumentAsync } = await import('expo-document-picker');
  const picked = await onErrand(() => getDocumentAsync({ type: '*/*', copyToCacheDirectory: true }));
  const [file] = picked?.assets ?? [];
  return file
    ? { uri: file.uri, name: file.name || 'document', mimeType: file.mimeType || 'application/octet-stream' }
    : null;
}
