/**
 * Where the app finds its service. Every value is fixed when the app is built; the defaults are those of the
 * sandbox that `npm start` runs.
 */
const sandbox = 'http://127.0.0.1:54320';

/** The web app's origin: the base of the service's own API. */
export const WEB_ORIGIN = process.env.EXPO_PUBLIC_WEB_ORIGIN ?? sandbox;

/** The hosted backend: tables, authentication and files. */
export const BACKEND_URL = process.env.EXPO_PUBLIC_BACKEND_URL ?? sandbox;
export const BACKEND_KEY = process.env.EXPO_PUBLIC_BACKEND_KEY ?? 'sandbox-public-key';

/** The live-change socket; empty switches it off. */
export const LIVE_ENDPOINT =
  process.env.EXPO_PUBLIC_LIVE_ENDPOINT ?? `${WEB_ORIGIN.replace(/^http/, 'ws')}/live`;

/** The project that issues push tokens; without one the phone can't be reached by push. */
export const PUSH_PROJECT = process.env.EXPO_PUBLIC_PUSH_PROJECT ?? '';
