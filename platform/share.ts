import { Share } from 'react-native';

/** Hands a text to whichever app the member picks. */
export async function shareText(text: string): Promise<void> {
  await Share.share({ message: text });
}
