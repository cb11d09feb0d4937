import type { Device, Notice } from '../device';
import type { ExpoClasses } from './expo-classes';
import type { System } from './system';

interface Content {
  title?: string;
  body?: string;
  data?: Record<string, unknown>;
  sticky?: boolean;
}

/** The phone's shade: notices of the app itself, and taps on them. */
export function notificationModules(expo: ExpoClasses, device: Device, { permission }: System) {
  const notices = permission('POST_NOTIFICATIONS');
  const channels = new Map<string, object>();
  const tapOn = ({ id, sentAt = 0, title, body, data }: Notice) => ({
    actionIdentifier: 'expo.modules.notifications.actions.DEFAULT',
    notification: {
      date: sentAt,
      request: { identifier: id, content: { title, body, dataString: JSON.stringify(data) }, trigger: null },
    },
  });

  let last = device.tapped;
  const ExpoNotificationsEmitter = expo.module({
    getLastNotificationResponse: () => last && tapOn(last),
    clearLastNotificationResponse() {
      last = null;
    },
  });

  return {
    ExpoNotificationsEmitter,
    ExpoNotificationPermissionsModule: expo.module({
      getPermissionsAsync: notices.read,
      requestPermissionsAsync: notices.ask,
    }),
    ExpoNotificationChannelManager: expo.module({
      async setNotificationChannelAsync(id: string, channel: object) {
        channels.set(id, channel);
        return { id, ...channel };
      },
      getNotificationChannelsAsync: async () => [...channels.values()],
    }),
    ExpoNotificationPresenter: expo.module({
      dismissNotificationAsync: async (id: string) => void device.shade.delete(id),
      dismissAllNotificationsAsync: async () => device.shade.clear(),
    }),
    ExpoNotificationScheduler: expo.module({
      async scheduleNotificationAsync(
        id: string,
        { title, body, data = {}, sticky = false }: Content,
        trigger: { channelId?: string } | null,
      ) {
        const channel = trigger?.channelId;
        // Android drops a notice whose channel nobody has made.
        if (channel && !channels.has(channel)) return id;
        if ((await notices.read()).granted) device.shade.set(id, { id, title, body, data, sticky, channel });
        return id;
      },
      cancelScheduledNotificationAsync: async () => undefined,
    }),
    ExpoNotificationsHandlerModule: expo.module({ handleNotificationAsync: async () => undefined }),
    ExpoPushTokenManager: expo.module({ getDevicePushTokenAsync: async () => 'device-token' }),
    NotificationsServerRegistrationModule: expo.module({
      getInstallationIdAsync: async () => 'installation',
      getRegistrationInfoAsync: async () => null,
      setRegistrationInfoAsync: async () => undefined,
    }),
    ExpoNotificationChannelGroupManager: expo.module({}),
    ExpoNotificationCategoriesModule: expo.module({}),
    ExpoBadgeModule: expo.module({}),
    ExpoBackgroundNotificationTasksModule: expo.module({}),
    ExpoTopicSubscriptionModule: expo.module({}),
    tellTap(notice: Notice) {
      last = notice;
      ExpoNotificationsEmitter.emit('onDidReceiveNotificationResponse', tapOn(notice));
    },
  };
}
