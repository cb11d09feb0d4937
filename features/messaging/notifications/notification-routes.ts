import type { Href } from 'expo-router';

const ID = '([0-9a-fA-F]{8}(?:-[0-9a-fA-F]{4}){3}-[0-9a-fA-F]{12})';

/** The web app's pages of one record, and where the app shows that record. */
const RECORDS = [
  { page: new RegExp(`^/jobs/${ID}$`), screen: '/job' },
  { page: new RegExp(`^/chat/${ID}$`), screen: '/message' },
  { page: new RegExp(`^/team/${ID}$`), screen: '/team' },
] as const;

/** Pages that the app has under the same path. */
const LISTS = [
  '/jobs',
  '/schedule',
  '/customers',
  '/dispatch',
  '/requests',
  '/invoices',
  '/estimates',
  '/chat',
  '/notifications',
] as const;

/** The app's route for the web-app path that a notification carries; null when it has none. */
export function routeForNotification(path: unknown): (Href & string) | null {
  if (typeof path !== 'string') return null;
  const [page = ''] = path.split('?');
  for (const record of RECORDS) {
    const id = record.page.exec(page)?.[1];
    if (id) return `${record.screen}/${id}`;
  }
  return LISTS.find((list) => list === page) ?? null;
}
