import { useEffect } from 'react';
import { hideSplashScreen, holdSplashScreen } from '@/platform/splash-screen';

/** Whatever keeps the start from finishing, the member sees the app by then. */
const LONGEST_SPLASH_MS = 5000;

let released = false;

/** To be called before anything is drawn: the router takes the picture away unless the app holds it by then. */
export function holdSplash(): void {
  holdSplashScreen();
  setTimeout(releaseSplash, LONGEST_SPLASH_MS);
}

function releaseSplash(): void {
  if (released) return;
  released = true;
  hideSplashScreen();
}

export function useReleaseSplash(ready: boolean): void {
  useEffect(() => {
    if (ready) releaseSplash();
  }, [ready]);
}
