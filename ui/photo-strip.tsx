import { ActivityIndicator, FlatList, StyleSheet, View } from 'react-native';
import { Picture } from '@/platform/picture';
import { type Palette, radius, spacing } from './theme';
import { Touch } from './touch';

export interface Photo {
  id: string;
  uri: string;
  /** Stays the same when the link to the photo changes, like its path in the store. */
  cacheKey: string;
  /** What it shows, or when it was taken. */
  label: string;
  /** It is on its way to the service. */
  busy?: boolean;
}

const SIZE = 96;

interface ThumbnailProps {
  palette: Palette;
  photo: Photo;
  size?: number;
  onPress: () => void;
}

/** A small square of a photo that opens the whole one. */
export function Thumbnail({ palette, photo, size = SIZE, onPress }: ThumbnailProps) {
  const { uri, cacheKey, label, busy = false } = photo;
  const square = { width: size, height: size, borderRadius: radius.md };
  return (
    <Touch
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [square, { backgroundColor: palette.muted, opacity: pressed ? 0.8 : 1 }]}
    >
      <Picture uri={uri} cacheKey={cacheKey} label="" style={[square, { opacity: busy ? 0.5 : 1 }]} />
      {busy && (
        <View style={[StyleSheet.absoluteFill, { justifyContent: 'center' }]}>
          <ActivityIndicator color={palette.foreground} />
        </View>
      )}
    </Touch>
  );
}

interface PhotoStripProps {
  palette: Palette;
  photos: readonly Photo[];
  onPress: (photo: Photo) => void;
}

/** Photos in one line, however many there are. */
export function PhotoStrip({ palette, photos, onPress }: PhotoStripProps) {
  return (
    <FlatList
      horizontal
      data={photos}
      keyExtractor={(photo) => photo.id}
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      getItemLayout={(_photos, index) => ({ length: SIZE, offset: (SIZE + spacing.sm) * index, index })}
      contentContainerStyle={{ gap: spacing.sm }}
      style={{ flexGrow: 0 }}
      renderItem={({ item }) => <Thumbnail palette={palette} photo={item} onPress={() => onPress(item)} />}
    />
  );
}
