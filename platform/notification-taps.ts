import * as Notifications from 'expo-notifications';

/** What the service sent along with a notification. */
type NotificationData = Record<string, unknown>;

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

export interface NotificationTap {
  /** The notification's own name. */
  id: string;
  data: NotificationData;
}

const tapOf = ({ notification: { request } }: Notifications.NotificationResponse): NotificationTap => ({
  id: request.identifier,
  data: request.content.data ?? {},
});

export function watchNotificationTaps(listener: (tap: NotificationTap) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((tap) => {
    // It would otherwise count as the one that started the app, should its screens be closed and opened again.
    Notifications.clearLastNotificationResponse();
    listener(tapOf(tap));
  });
  return () => subscription.remove();
}

/** The tap that started the app, if one did. The system repeats it whenever it starts an app that it had ended. */
export function takeLaunchTap(): NotificationTap | null {
  const tap = Notifications.getLastNotificationResponse();
  Notifications.clearLastNotificationResponse();
  return tap && tapOf(tap);
}
