import * as Notifications from 'expo-notifications';

/** What the service sent along with a notification. */
export type NotificationData = Record<string, unknown>;

/** A notification that comes while the app is in front shows like any other. */
export function showNotificationsInFront(): void {
  Notifications.setNotificationHandler({
    handleNotification: async () => ({
      shouldShowBanner: true,
      shouldShowList: true,
      shouldPlaySound: true,
      shouldSetBadge: false,
    }),
  });
}

const dataOf = (tap: Notifications.NotificationResponse): NotificationData =>
  tap.notification.request.content.data ?? {};

export function watchNotificationTaps(listener: (data: NotificationData) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((tap) => listener(dataOf(tap)));
  return () => subscription.remove();
}

/** The tap that started the app, if one did; the system forgets it, so that the next start is an ordinary one. */
export function takeLaunchTap(): NotificationData | null {
  const tap = Notifications.getLastNotificationResponse();
  Notifications.clearLastNotificationResponse();
  return tap && dataOf(tap);
}
