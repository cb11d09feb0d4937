import { ActivityIndicator, FlatList, StyleSheet, Text, View } from 'react-native';
import { Picture } from '@/platform/picture';
import { Icon } from './icon';
import { type Palette, radius, spacing, type } from './theme/theme';
import { Touch } from './touch';

export interface Photo {
  id: string;
  /** Null when its file can't be had. */
  uri: string | null;
  /** Stays the same when the link to the photo changes, like its path in the store. */
  cacheKey: string;
  /** What it shows, or when it was taken. */
  label: string;
  /** Stands below it. */
  note?: string;
  /** Says what its "remove" button does. */
  removeLabel?: string;
  /** It is on its way to the service, or off it. */
  busy?: boolean;
}

const SIZE = 96;
const REMOVE = 32;

interface ThumbnailProps {
  palette: Palette;
  photo: Photo;
  /** Absent when there is no more to see. */
  onPress?: () => void;
  /** Absent when it has to stay. */
  onRemove?: () => void;
}

/** A small square of a photo, which may open the whole one. */
function Thumbnail({ palette, photo, onPress, onRemove }: ThumbnailProps) {
  const { uri, cacheKey, label, note, removeLabel, busy = false } = photo;
  const square = { width: SIZE, height: SIZE, borderRadius: radius.md };
  return (
    <View style={{ width: SIZE, gap: spacing.xs }}>
      <Touch
        aria-label={label}
        role={onPress ? 'button' : 'img'}
        unseen={!onPress}
        onPress={onPress}
        onLongPress={busy ? undefined : onRemove}
        style={({ pressed }) => [
          square,
          styles.middle,
          { backgroundColor: palette.muted, opacity: pressed ? 0.8 : 1 },
        ]}
      >
        <Icon name="image-outline" size={28} color={palette.mutedForeground} />
        {uri && (
          <View style={[StyleSheet.absoluteFill, { opacity: busy ? 0.5 : 1 }]}>
            <Picture uri={uri} cacheKey={cacheKey} label="" style={square} />
          </View>
        )}
        {busy && (
          <View style={[StyleSheet.absoluteFill, { justifyContent: 'center' }]}>
            <ActivityIndicator color={palette.foreground} />
          </View>
        )}
      </Touch>
      {onRemove && (
        <Touch
          aria-label={removeLabel}
          disabled={busy}
          hitSlop={spacing.sm}
          onPress={onRemove}
          style={[styles.remove, styles.middle]}
        >
          <Icon name="close" size={18} color="#ffffff" />
        </Touch>
      )}
      {note && (
        <Text numberOfLines={1} style={[type.caption, { color: palette.mutedForeground }]}>
          {note}
        </Text>
      )}
    </View>
  );
}

interface PhotoStripProps {
  palette: Palette;
  photos: readonly Photo[];
  onPress?: (photo: Photo) => void;
  onRemove?: (photo: Photo) => void;
}

/** Photos in one line, however many there are: only those in sight are loaded. */
export function PhotoStrip({ palette, photos, onPress, onRemove }: PhotoStripProps) {
  return (
    <FlatList
      horizontal
      data={photos}
      keyExtractor={(photo) => photo.id}
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      getItemLayout={(_photos, index) => ({ length: SIZE, offset: (SIZE + spacing.sm) * index, index })}
      initialNumToRender={5}
      windowSize={3}
      contentContainerStyle={{ gap: spacing.sm }}
      style={{ flexGrow: 0 }}
      renderItem={({ item }) => (
        <Thumbnail
          palette={palette}
          photo={item}
          onPress={onPress && (() => onPress(item))}
          onRemove={onRemove && (() => onRemove(item))}
        />
      )}
    />
  );
}

const styles = StyleSheet.create({
  middle: { alignItems: 'center', justifyContent: 'center' },
  remove: {
    position: 'absolute',
    top: spacing.xs,
    right: spacing.xs,
    width: REMOVE,
    height: REMOVE,
    borderRadius: REMOVE / 2,
    // Shows on every photo.
    backgroundColor: 'rgba(0, 0, 0, 0.55)',
  },
});
