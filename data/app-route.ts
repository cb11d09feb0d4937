import type { Href } from 'expo-router';

/** Whether the service names a page of the app. "//…" would lead out of it. */
export const isAppRoute = (route: string | null | undefined): route is Href & string =>
  /^\/(?!\/)/.test(route ?? '');
