import type { NotificationTap } from './notification-taps';

/** The service's push reaches phones alone. */
export function showNotificationsInFront(): void {}

export const watchNotificationTaps = (_listener: (tap: NotificationTap) => void) => () => undefined;

export const takeLaunchTap = (): NotificationTap | null => null;
