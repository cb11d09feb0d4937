import type { NotificationData } from './notification-taps';

/** The service's push reaches phones alone. */
export function showNotificationsInFront(): void {}

export const watchNotificationTaps = (_listener: (data: NotificationData) => void) => () => undefined;

export const takeLaunchTap = (): NotificationData | null => null;
