import type { TakenPhoto } from './camera';

export const askCameraPermission = async (): Promise<boolean> => true;

/** A phone's browser opens the camera, any other lets its user pick a picture. */
export function takePhoto(): Promise<TakenPhoto | null> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = 'image/*';
  input.capture = 'environment';
  return new Promise((resolve) => {
    input.oncancel = () => resolve(null);
    input.onchange = () => {
      const [file] = input.files ?? [];
      resolve(file ? { uri: URL.createObjectURL(file), name: file.name, mimeType: file.type } : null);
    };
    input.click();
  });
}
