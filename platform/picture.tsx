import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { type ImageStyle, Image as PlainImage, type StyleProp } from 'react-native';

export interface PictureProps {
  uri: string;
  /** Names the picture itself: its link may change every hour, and without a signal the kept one shows. */
  cacheKey: string;
  /** What it shows, for the screen reader. */
  label: string;
  /** All of it shows, however much room that leaves; otherwise it fills its place. */
  whole?: boolean;
  /** It is drawn on, and has to show in the picture that is taken of the screen. */
  drawnOn?: boolean;
  /** Gives it its size. */
  style: StyleProp<ImageStyle>;
}

export function Picture(props: PictureProps) {
  const { uri, cacheKey, label, whole = false, drawnOn, style } = props;
  if (drawnOn) return <DrawnOnPicture {...props} />;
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

/** The usual view leaves its picture to the graphics processor, and taking one of the screen then fails. */
function DrawnOnPicture({ uri, cacheKey, label, whole, style }: PictureProps) {
  const [source, setSource] = useState<string>();
  useEffect(() => {
    Image.getCachePathAsync(cacheKey).then(
      (path) => setSource(path ? `file://${path}` : uri),
      () => setSource(uri),
    );
  }, [uri, cacheKey]);
  return (
    <PlainImage
      source={{ uri: source }}
      resizeMode={whole ? 'contain' : 'cover'}
      resizeMethod="resize"
      alt={label}
      style={style}
    />
  );
}

/** Takes all kept pictures off the phone. */
export async function forgetPictures(): Promise<void> {
  await Promise.all([Image.clearMemoryCache(), Image.clearDiskCache()]);
}
