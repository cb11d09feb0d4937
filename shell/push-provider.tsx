import { type ReactNode, useEffect } from 'react';
import { useIsOnline } from '@/data/connectivity';
import { readJson, writeJson } from '@/data/file-store';
import { leaveOldAddress, registerThisDevice } from '@/data/push-device';
import { useSession } from '@/data/session';
import { routeForNotification } from '@/features/messaging/notifications/notification-routes';
import {
  type NotificationTap,
  showNotificationsInFront,
  takeLaunchTap,
  watchNotificationTaps,
} from '@/platform/notification-taps';
import { useOpenWhenReady } from './open-when-ready';

showNotificationsInFront();

/** Has the signed-in member's notifications sent to this phone, and opens what a tapped one is about. */
export function PushProvider({ children }: { children: ReactNode }) {
  useRegistration();
  useTappedNotifications();
  return children;
}

function useRegistration() {
  const { session, membership } = useSession();
  const userId = membership ? session?.user.id : undefined;
  useEffect(() => {
    if (userId) void register();
  }, [userId]);

  const isOnline = useIsOnline();
  useEffect(() => {
    if (userId || !isOnline) return;
    leaveOldAddress().catch((error) => console.warn('[push] could not leave the old address', error));
  }, [userId, isOnline]);
}

async function register() {
  try {
    const answer = await registerThisDevice({ promptIfNeeded: false });
    if (answer.status === 'unsupported') console.warn(`[push] not registering: ${answer.reason}`);
  } catch (error) {
    console.warn('[push] could not register this device', error);
  }
}

function useTappedNotifications() {
  const openWhenReady = useOpenWhenReady();
  useEffect(() => {
    let hasTapped = false;
    const follow = ({ data }: NotificationTap) => {
      hasTapped = true;
      const route = routeForNotification(data.url);
      if (route) openWhenReady(route);
    };
    newLaunchTap().then(
      (tap) => tap && !hasTapped && follow(tap),
      (error) => console.warn('[push] could not read the launching notification', error),
    );
    return watchNotificationTaps(follow);
  }, [openWhenReady]);
}

const LAST_LAUNCH = 'launch-tap';

/** The tap that started the app, unless an earlier run has followed it. */
async function newLaunchTap(): Promise<NotificationTap | null> {
  const tap = takeLaunchTap();
  if (!tap || (await readJson(LAST_LAUNCH)) === tap.id) return null;
  await writeJson(LAST_LAUNCH, tap.id);
  return tap;
}
