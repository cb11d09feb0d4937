import type { NotificationPermission } from './notifications';

/** The service's push reaches phones alone. */
const notAvailable = async (): Promise<NotificationPermission> => ({ granted: false, canAsk: false });

export const notificationPermission = notAvailable;
export const askNotificationPermission = notAvailable;

export async function setNotificationChannel(_id: string, _name: string): Promise<void> {}

export async function pushToken(_projectId: string): Promise<string> {
  throw new Error('Push notifications are not available in a browser.');
}

export async function dropPushToken(): Promise<void> {}

export async function clearNotices(): Promise<void> {}
