import { launchCameraAsync, requestCameraPermissionsAsync } from 'expo-image-picker';

export interface TakenPhoto {
  uri: string;
  name: string;
  mimeType: string;
}

/** Whether the app may use the camera; asks if the system still lets it. */
export const askCameraPermission = async (): Promise<boolean> =>
  (await requestCameraPermissionsAsync()).granted;

/** Opens the camera for one picture; null when the member comes back without. */
export async function takePhoto(): Promise<TakenPhoto | null> {
  const { assets } = await launchCameraAsync({ mediaTypes: ['images'], quality: 0.7 });
  const [photo] = assets ?? [];
  return (
    (photo && {
      uri: photo.uri,
      name: photo.fileName ?? 'photo.jpg',
      mimeType: photo.mimeType ?? 'image/jpeg',
    }) ??
    null
  );
}
