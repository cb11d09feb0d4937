import { useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { restartOnUpdate } from '@/data/error-reports';
import { holdOutbox } from '@/data/outbox';
import { useT } from '@/data/translation';
import { fetchUpdate, updatesEnabled, useWaitingUpdate } from '@/platform/app-updates';
import { Button, spacing, type, usePalette } from '@/ui';
import { FullScreenNotice } from './full-screen-notice';

/** The service has moved to another backend. Only an update knows its address, so the app waits for one. */
export function FinishingMove() {
  const palette = usePalette();
  const t = useT();
  const isWaiting = useWaitingUpdate();
  const [failed, setFailed] = useState(false);

  function attempt() {
    setFailed(false);
    moveOver(isWaiting).catch((error) => {
      console.warn('[updates] could not follow the service to its new backend', error);
      setFailed(true);
    });
  }

  const start = useEffectEvent(attempt);
  useEffect(() => {
    // What waits on this phone must not go to the old backend.
    holdOutbox(true);
    start();
    return () => holdOutbox(false);
  }, []);

  const caption = [type.caption, { color: palette.mutedForeground, textAlign: 'center' as const }];
  return (
    <FullScreenNotice
      palette={palette}
      icon="swap-horizontal-outline"
      title={t('mobile.moving.title')}
      body={t('mobile.moving.body')}
    >
      {failed ? (
        <>
          <Text role="alert" accessibilityLiveRegion="polite" style={caption}>
            {t('mobile.moving.failed')}
          </Text>
          <Button palette={palette} label={t('mobile.moving.retry')} onPress={attempt} />
        </>
      ) : (
        <View style={{ flexDirection: 'row', justifyContent: 'center', gap: spacing.sm }}>
          <ActivityIndicator color={palette.mutedForeground} />
          <Text style={caption}>{t('mobile.moving.working')}</Text>
        </View>
      )}
    </FullScreenNotice>
  );
}

async function moveOver(updateWaits: boolean): Promise<void> {
  if (!updatesEnabled) throw new Error('This build takes no updates over the air.');
  const isNew = await fetchUpdate();
  if (!isNew && !updateWaits) throw new Error('No newer update has been published.');
  await restartOnUpdate();
}
