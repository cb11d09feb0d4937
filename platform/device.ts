import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import Constants from 'expo-constants';
import { modelName, platformApiLevel } from 'expo-device';

export interface Device {
  appVersion: string | null;
  /** The Android version code. */
  buildNumber: string | null;
  androidApiLevel: number | null;
  model: string | null;
}

export const device: Device = {
  appVersion: Constants.expoConfig?.version ?? nativeApplicationVersion,
  buildNumber: nativeBuildVersion,
  androidApiLevel: platformApiLevel,
  model: modelName,
};

/** An app has left the screen when the system ends it; if not, it crashed. */
export const endsOffScreen = true;

/** Tells of every error that nothing caught. The runtime then ends the app, so it waits until the listener is done. */
export function watchUncaughtErrors(listener: (error: unknown) => Promise<void>): void {
  const previous = ErrorUtils.getGlobalHandler();
  ErrorUtils.setGlobalHandler(
    (error, isFatal) => void listener(error).finally(() => previous?.(error, isFatal)),
  );
}
