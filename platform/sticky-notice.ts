import * as Notifications from 'expo-notifications';

export interface StickyNotice {
  /** A notice takes the place of the one that was shown under the same id. */
  id: string;
  title: string;
  body: string;
  channel: { id: string; name: string };
}

/** Shows a silent notice that stays in the phone's shade until it is taken away. */
export async function showStickyNotice({ id, title, body, channel }: StickyNotice): Promise<void> {
  await Notifications.setNotificationChannelAsync(channel.id, {
    name: channel.name,
    importance: Notifications.AndroidImportance.LOW,
    showBadge: false,
  });
  await Notifications.scheduleNotificationAsync({
    identifier: id,
    content: {
      title,
      body,
      data: { kind: id },
      sticky: true,
      autoDismiss: false,
      priority: Notifications.AndroidNotificationPriority.LOW,
    },
    trigger: { channelId: channel.id },
  });
}

export async function clearStickyNotice(id: string): Promise<void> {
  await Promise.all([
    Notifications.dismissNotificationAsync(id),
    Notifications.cancelScheduledNotificationAsync(id),
  ]);
}
