import type { Device } from '../device';
import type { ExpoClasses } from './expo-classes';
import type { System } from './system';

/** The small facilities: who the phone and the app are, secrets, chance, fonts, the launch picture. */
export function basicModules(expo: ExpoClasses, device: Device, system: System) {
  const READING_MS = 20;
  const fonts = new Set<string>();
  let isHeld = false;
  const nothing = async () => undefined;
  const startedAt = Date.now();
  function keyStore() {
    if (Date.now() < startedAt + device.keyStoreBusyMs)
      throw expo.failure('ERR_DECRYPT', 'Could not decrypt the value. Caused by: Keystore operation failed');
    return device.secrets;
  }
  const randomBytes = (count: number) => {
    const bytes = new Uint8Array(count);
    system.fillRandomly(bytes);
    return bytes;
  };

  return {
    ExpoApplication: expo.module({ nativeApplicationVersion: '0.1.0', nativeBuildVersion: '1' }),
    ExpoDevice: expo.module({ isDevice: true, modelName: 'Phone', platformApiLevel: 36, osName: 'Android' }),
    ExponentConstants: expo.module({
      manifest: JSON.stringify({ name: 'Tavrel', slug: 'tavrel', version: '0.1.0', scheme: 'tavrel' }),
      executionEnvironment: 'bare',
      statusBarHeight: 24,
      sessionId: system.newId(),
    }),
    ExpoSecureStore: expo.module({
      getValueWithKeyAsync: async (key: string) => keyStore().get(key) ?? null,
      async setValueWithKeyAsync(value: string, key: string) {
        if (value.length > 2048) throw expo.failure('ERR_SECURE_STORE', `${key} is too long`);
        keyStore().set(key, value);
      },
      deleteValueWithKeyAsync: async (key: string) => void keyStore().delete(key),
    }),
    ExpoCrypto: expo.module({
      randomUUID: system.newId,
      getRandomBytes: randomBytes,
      getRandomValues: system.fillRandomly,
      digestStringAsync: async (algorithm: string, text: string) => system.hash(algorithm, text),
    }),
    ExpoCryptoAES: expo.module({ EncryptionKey: expo.SharedObject, SealedData: expo.SharedObject }),
    ExpoLocalAuthentication: expo.module({
      hasHardwareAsync: async () => true,
      isEnrolledAsync: async () => true,
      authenticateAsync: () =>
        system.inOtherApp(() =>
          device.heldByOwner ? { success: true } : { success: false, error: 'user_cancel' },
        ),
    }),
    ExpoFontLoader: expo.module({
      getLoadedFonts: () => [...fonts],
      async loadAsync(name: string) {
        await system.wait(READING_MS);
        fonts.add(name);
      },
    }),
    ExpoAsset: expo.module({ downloadAsync: async (uri: string) => uri }),
    ExpoClipboard: expo.module({
      async setStringAsync(text: string) {
        device.clipboard = text;
        return true;
      },
      getStringAsync: async () => device.clipboard,
    }),
    ExpoKeepAwake: expo.module({ activate: nothing, deactivate: nothing }),
    ExpoHaptics: expo.module({ notificationAsync: nothing, impactAsync: nothing, selectionAsync: nothing }),
    ExpoLinking: expo.module({ getLinkingURL: system.launchLink }),
    ExpoRouter: expo.module({}),
    ExpoSplashScreen: expo.module({
      async preventAutoHideAsync() {
        isHeld = true;
        return true;
      },
      internalPreventAutoHideAsync: nothing,
      // The router's own: it counts only in an app that doesn't see to it itself.
      internalMaybeHideAsync: async () => void (isHeld || system.uncover()),
      setOptions: () => undefined,
      hide: system.uncover,
      hideAsync: async () => system.uncover(),
    }),
    ExpoSystemUI: expo.module({ setBackgroundColorAsync: nothing }),
    ExpoNavigationBar: expo.module({
      setHidden: nothing,
      async setStyle(style: 'light' | 'dark') {
        device.buttons = style;
      },
    }),
    ExpoUpdates: expo.module({
      isEnabled: false,
      isEmergencyLaunch: false,
      isEmbeddedLaunch: true,
      runtimeVersion: '',
      channel: '',
      updateId: null,
      checkAutomatically: 'NEVER',
      initialContext: {
        isUpdateAvailable: false,
        isUpdatePending: false,
        isRestarting: false,
        restartCount: 0,
      },
    }),
  };
}
