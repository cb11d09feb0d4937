import { useVideoPlayer, VideoView } from 'expo-video';
import { StyleSheet } from 'react-native';

export interface VideoProps {
  uri: string;
  /** What it shows, for the screen reader. */
  label: string;
}

/** Fills its parent and begins to play at once. */
export function Video({ uri, label }: VideoProps) {
  const player = useVideoPlayer(uri, (made) => made.play());
  return (
    <VideoView
      player={player}
      accessibilityLabel={label}
      nativeControls
      contentFit="contain"
      fullscreenOptions={{ enable: true, orientation: 'default' }}
      allowsPictureInPicture={false}
      style={StyleSheet.absoluteFill}
    />
  );
}
