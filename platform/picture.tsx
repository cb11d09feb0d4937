import { Image } from 'expo-image';
import type { ImageStyle, StyleProp } from 'react-native';

export interface PictureProps {
  uri: string;
  /** Names the picture itself: its link may change every hour, and without a signal the kept one shows. */
  cacheKey: string;
  /** What it shows, for the screen reader. */
  label: string;
  /** All of it shows, however much room that leaves; otherwise it fills its place. */
  whole?: boolean;
  /** Gives it its size. */
  style: StyleProp<ImageStyle>;
}

export function Picture({ uri, cacheKey, label, whole = false, style }: PictureProps) {
  return (
    <Image
      source={{ uri, cacheKey }}
      recyclingKey={cacheKey}
      cachePolicy="disk"
      contentFit={whole ? 'contain' : 'cover'}
      accessibilityLabel={label}
      style={style}
    />
  );
}

/** Takes all kept pictures off the phone. */
export async function forgetPictures(): Promise<void> {
  await Promise.all([Image.clearMemoryCache(), Image.clearDiskCache()]);
}
