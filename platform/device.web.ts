import app from '../app.json';
import type { Device } from './device';

export const device: Device = {
  appVersion: app.expo.version,
  buildNumber: null,
  androidApiLevel: null,
  model: null,
};

/** A page is closed and loaded anew while it shows. */
export const endsOffScreen = false;

/** Tells of every error that nothing caught; the browser still writes it to its console. */
export function watchUncaughtErrors(listener: (error: unknown) => Promise<void>): void {
  window.addEventListener('error', (event) => void listener(event.error ?? event.message));
  window.addEventListener('unhandledrejection', (event) => void listener(event.reason));
}
