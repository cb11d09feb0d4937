import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Modal } from 'react-native';
import { useT } from '@/data/translation';
import { watchAppState } from '@/platform/app-state';
import { biometricsReady, confirmOwner } from '@/platform/biometrics';
import { Button, usePalette } from '@/ui';
import { FullScreenNotice } from './full-screen-notice';

/** How long the app may be left before it asks who comes back. */
const UNLOCKED_FOR_MS = 60_000;

/**
 * Covers the whole app when it comes back after a while, on phones that know their owner's finger or face. It
 * has to stand outside the screens: Android takes a modal view down together with the screen that shows it.
 */
export function BiometricLock() {
  const palette = usePalette();
  const t = useT();
  const [locked, setLocked] = useState(false);
  const leftAt = useRef<number | null>(null);

  async function unlock() {
    const confirmed = await confirmOwner(t('mobile.lock.prompt')).catch((error) => {
      console.warn('[lock] could not ask for the owner', error);
      return false;
    });
    if (!confirmed) return;
    // The system's question may itself have taken the app from the front.
    leftAt.current = null;
    setLocked(false);
  }

  const follow = useEffectEvent((active: boolean) => {
    if (!active) {
      if (leftAt.current === null) leftAt.current = Date.now();
      return;
    }
    const away = leftAt.current === null ? 0 : Date.now() - leftAt.current;
    leftAt.current = null;
    if (away <= UNLOCKED_FOR_MS || locked) return;
    setLocked(true);
    void unlock();
  });

  useEffect(() => {
    let stop: (() => void) | undefined;
    let removed = false;
    biometricsReady().then(
      (ready) => {
        if (ready && !removed) stop = watchAppState((active) => follow(active));
      },
      (error) => console.warn('[lock] could not ask for biometrics', error),
    );
    return () => {
      removed = true;
      stop?.();
    };
  }, []);

  return (
    <Modal visible={locked} onRequestClose={() => undefined} statusBarTranslucent navigationBarTranslucent>
      <FullScreenNotice palette={palette} title={t('mobile.lock.title')} body={t('mobile.lock.body')}>
        <Button palette={palette} label={t('mobile.lock.unlock')} onPress={unlock} />
      </FullScreenNotice>
    </Modal>
  );
}
