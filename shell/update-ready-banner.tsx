import { restartOnUpdate } from '@/data/error-reports';
import { useT } from '@/data/translation';
import { updatesEnabled, useWaitingUpdate } from '@/platform/app-updates';
import { usePalette } from '@/ui';
import { BottomBarButton } from './bottom-bar';

/** Offers the restart that a downloaded update waits for. */
export function UpdateReadyBanner() {
  const palette = usePalette();
  const t = useT();
  const isWaiting = useWaitingUpdate();
  if (!updatesEnabled || !isWaiting) return null;
  return (
    <BottomBarButton
      palette={palette}
      icon="arrow-down-circle-outline"
      text={t('mobile.updateReady.banner')}
      label={t('mobile.updateReady.a11y')}
      onPress={restart}
    />
  );
}

function restart() {
  restartOnUpdate().catch((error) => console.warn('[updates] could not restart the app', error));
}
