import * as Notifications from 'expo-notifications';

export interface NotificationPermission {
  granted: boolean;
  /** Whether the system would still show its question. */
  canAsk: boolean;
}

const answerOf = (status: { granted: boolean; canAskAgain: boolean }): NotificationPermission => ({
  granted: status.granted,
  canAsk: status.canAskAgain,
});

export const notificationPermission = async () => answerOf(await Notifications.getPermissionsAsync());
export const askNotificationPermission = async () => answerOf(await Notifications.requestPermissionsAsync());

/** Makes the channel under which the system lists the app's notifications, or renames it. */
export async function setNotificationChannel(id: string, name: string): Promise<void> {
  const importance = Notifications.AndroidImportance.DEFAULT;
  await Notifications.setNotificationChannelAsync(id, { name, importance });
}

export async function pushToken(projectId: string): Promise<string> {
  return (await Notifications.getExpoPushTokenAsync({ projectId })).data;
}

/** Takes every notice of the app out of the phone's shade. */
export const clearNotices = (): Promise<void> => Notifications.dismissAllNotificationsAsync();
