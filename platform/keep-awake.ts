import { requireOptionalNativeModule } from 'expo';
import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

const TAG = 'tavrel';

/** Keeps the screen on until the function that it gives is called. */
export function keepAwake(): () => void {
  if (!requireOptionalNativeModule('ExpoKeepAwake')) return () => undefined;
  const on = activateKeepAwakeAsync(TAG).catch(() => undefined);
  return () => void on.then(() => deactivateKeepAwake(TAG)).catch(() => undefined);
}
