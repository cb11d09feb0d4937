import * as Notifications from 'expo-notifications';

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
  /** Tells the notification from all others, also from one whose place it has taken under the same name. */
  id: string;
  /** What the service sent along with it. */
  data: Record<string, unknown>;
}

const tapOf = ({ notification: { date, request } }: Notifications.NotificationResponse): NotificationTap => ({
  id: `${request.identifier} ${date}`,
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
