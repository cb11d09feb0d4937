import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { Picture } from '@/platform/picture';
import { useEdgeInsets } from '@/platform/safe-area';
import { Video } from '@/platform/video';
import { Button, IconButton, spacing, type, usePalette, WholeScreen } from '@/ui';
import { AudioPanel } from './audio-panel';
import { mediaKind } from './media-kind';

interface Viewed {
  name: string;
  /** Stays the same when the link changes. */
  path: string;
  url: string;
  contentType: string | null;
}

interface MediaViewerProps {
  file: Viewed;
  onClose: () => void;
  /** Opens the link outside the app. */
  onOpenExternally: (url: string) => void;
}

/** One file on the whole screen. */
export function MediaViewer({ file, onClose, onOpenExternally }: MediaViewerProps) {
  const t = useT();
  const palette = usePalette();
  const { top, bottom } = useEdgeInsets();
  const { name, path, url, contentType } = file;
  const kind = mediaKind(contentType);
  const isDark = kind === 'image' || kind === 'video';
  return (
    <WholeScreen label={name} onClose={onClose}>
      <View
        style={{
          flex: 1,
          paddingTop: top,
          paddingBottom: bottom,
          backgroundColor: isDark ? '#000000' : palette.background,
        }}
      >
        <View style={styles.bar}>
          <Text
            numberOfLines={1}
            style={[type.heading, { flex: 1, color: isDark ? '#ffffff' : palette.foreground }]}
          >
            {name}
          </Text>
          <IconButton
            palette={palette}
            icon="close"
            size={26}
            label={t('common.close')}
            color={isDark ? '#ffffff' : palette.mutedForeground}
            onPress={onClose}
          />
        </View>
        <View style={{ flex: 1 }}>
          {kind === 'image' && (
            <Picture whole uri={url} cacheKey={path} label={name} style={StyleSheet.absoluteFill} />
          )}
          {kind === 'video' && <Video key={url} uri={url} label={name} />}
          {kind === 'audio' && <AudioPanel key={url} palette={palette} uri={url} />}
          {kind === 'other' && (
            <View style={styles.middle}>
              <Text style={[type.body, { textAlign: 'center', color: palette.foreground }]}>
                {t('mobile.mediaViewer.opensElsewhere')}
              </Text>
              <Button
                palette={palette}
                label={t('mobile.mediaViewer.openIt')}
                onPress={() => onOpenExternally(url)}
              />
            </View>
          )}
        </View>
      </View>
    </WholeScreen>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingLeft: spacing.lg,
    paddingRight: spacing.xs,
  },
  middle: { flex: 1, justifyContent: 'center', gap: spacing.lg, padding: spacing.xl },
});
