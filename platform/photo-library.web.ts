import type { TakenPhoto } from './camera';

export const askPhotosPermission = async (): Promise<boolean> => true;

export function choosePhoto(): Promise<TakenPhoto | null> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = 'image/*';
  return new Promise((resolve) => {
    input.oncancel = () => resolve(null);
    input.onchange = () => {
      const file = input.files?.[0];
      resolve(file ? { uri: URL.createObjectURL(file), name: file.name, mimeType: file.type } : null);
    };
    input.click();
  });
}
