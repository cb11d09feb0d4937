import * as SplashScreen from 'expo-splash-screen';

/** Keeps the launch picture up until it is told to go, and lets it fade then. */
export function holdSplashScreen(): void {
  SplashScreen.preventAutoHideAsync().catch(() => undefined);
  SplashScreen.setOptions({ fade: true, duration: 250 });
}

export function hideSplashScreen(): void {
  SplashScreen.hideAsync().catch(() => undefined);
}
