import { launchImageLibraryAsync, requestMediaLibraryPermissionsAsync } from 'expo-image-picker';
import type { TakenPhoto } from './camera';

/** Whether the app may look into the phone's photos; asks if the system still lets it. */
export const askPhotosPermission = async (): Promise<boolean> =>
  (await requestMediaLibraryPermissionsAsync()).granted;

/** Opens the phone's photos for one of them; null when the member comes back without. */
export async function choosePhoto(): Promise<TakenPhoto | null> {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images'], quality: 0.7 });
  const photo = assets?.[0];
  if (!photo) return null;
  return {
    uri: photo.uri,
    name: photo.fileName ?? 'photo.jpg',
    mimeType: photo.mimeType ?? 'image/jpeg',
  };
}
