import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import { openLink } from '@/platform/links';
import { Button, Icon, IconButton, Touch, touch, type, usePalette } from '@/ui';
import { BottomBar, barColors, bottomBarStyles } from './bottom-bar';
import { FinishingMove } from './finishing-move';
import { FullScreenNotice } from './full-screen-notice';
import { useReleaseSplash } from './splash';
import { useVersionCheck } from './version-check';

/** Keeps a version away that the service no longer takes work from, and tells the others of a newer one. */
export function UpdateGate({ children }: { children: ReactNode }) {
  const version = useVersionCheck();
  const [dismissed, setDismissed] = useState(false);
  useReleaseSplash(version !== null && (version.required || version.moved));

  if (version?.required) return <UpdateRequired downloadUrl={version.downloadUrl} />;
  if (version?.moved) return <FinishingMove />;
  return (
    <View style={{ flex: 1 }}>
      <View style={{ flex: 1 }}>{children}</View>
      {version?.available && !dismissed && (
        <UpdateBanner
          latest={version.latest}
          downloadUrl={version.downloadUrl}
          onDismiss={() => setDismissed(true)}
        />
      )}
    </View>
  );
}

function download(url: string) {
  openLink(url).catch((error) => console.warn('[updates] could not open the download', error));
}

export function UpdateRequired({ downloadUrl }: { downloadUrl: string | null }) {
  const palette = usePalette();
  const t = useT();
  return (
    <FullScreenNotice
      palette={palette}
      icon="cloud-download-outline"
      title={t('mobile.updateGate.title')}
      body={t('mobile.updateGate.body')}
    >
      {downloadUrl ? (
        <Button
          palette={palette}
          label={t('mobile.updateGate.download')}
          onPress={() => download(downloadUrl)}
        />
      ) : (
        <Text style={[type.caption, { color: palette.mutedForeground, textAlign: 'center' }]}>
          {t('mobile.updateGate.noLink')}
        </Text>
      )}
    </FullScreenNotice>
  );
}

interface UpdateBannerProps {
  latest: string;
  downloadUrl: string | null;
  onDismiss: () => void;
}

export function UpdateBanner({ latest, downloadUrl, onDismiss }: UpdateBannerProps) {
  const palette = usePalette();
  const t = useT();
  const { fill, ink: color } = barColors(palette);
  return (
    <BottomBar fill={fill}>
      <View style={[bottomBarStyles.line, { paddingRight: 0 }]}>
        <Icon name="arrow-down-circle-outline" size={16} color={color} />
        <Text style={[bottomBarStyles.text, { color }]}>
          {inEnglish(`Version ${latest} is out.`, `Tavrel ${latest}`)}
        </Text>
        {downloadUrl && (
          <Touch role="link" onPress={() => download(downloadUrl)} style={styles.link}>
            <Text style={[bottomBarStyles.text, styles.linkText, { color }]}>{t('common.download')}</Text>
          </Touch>
        )}
        <IconButton
          palette={palette}
          icon="close"
          size={16}
          color={color}
          label={t('mobile.updateGate.dismiss')}
          onPress={onDismiss}
          style={{ marginLeft: 'auto' }}
        />
      </View>
    </BottomBar>
  );
}

const styles = StyleSheet.create({
  link: { minHeight: touch.min, justifyContent: 'center' },
  linkText: { fontWeight: '700', textDecorationLine: 'underline' },
});
