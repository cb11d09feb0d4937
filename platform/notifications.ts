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

/** The address to which the service sends. Under another `deviceId` the push service gives the phone a new one. */
export async function pushToken(projectId: string, deviceId?: string): Promise<string> {
  const { data } = await Notifications.getExpoPushTokenAsync({ projectId, deviceId });
  // The library would lead the address of its own id, which somebody has left behind, to this phone again.
  if (deviceId) await Notifications.setAutoServerRegistrationEnabledAsync(false);
  return data;
}

/** Has nothing more sent to the phone, whoever still knows its address. */
export async function dropPushToken(): Promise<void> {
  await Notifications.setAutoServerRegistrationEnabledAsync(false);
  await Notifications.unregisterForNotificationsAsync();
}

/** Takes every notice of the app out of the phone's shade. */
export const clearNotices = (): Promise<void> => Notifications.dismissAllNotificationsAsync();
