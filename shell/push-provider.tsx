import { type Href, useRouter, useSegments } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { registerThisDevice } from '@/data/push-device';
import { useSession } from '@/data/session';
import { routeForNotification } from '@/features/messaging/notifications/notification-routes';
import {
  type NotificationData,
  showNotificationsInFront,
  takeLaunchTap,
  watchNotificationTaps,
} from '@/platform/notification-taps';
import { redirectFor } from './guard-rules';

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
  const router = useRouter();
  const session = useSession();
  const [segment] = useSegments();
  /** Waits until somebody is signed in who may see it. */
  const [pending, setPending] = useState<Href | null>(null);

  useEffect(() => {
    const follow = (data: NotificationData | null) => {
      const route = routeForNotification(data?.url);
      if (route) setPending(route);
    };
    follow(launchTap());
    return watchNotificationTaps(follow);
  }, []);

  // On the way to the first screen a redirect would take the place of whatever is opened.
  const isReady = session.membership !== null && segment !== undefined && !redirectFor(session, segment);
  useEffect(() => {
    if (!pending || !isReady) return;
    setPending(null);
    open(router, pending);
  }, [pending, isReady, router]);
}

function launchTap(): NotificationData | null {
  try {
    return takeLaunchTap();
  } catch (error) {
    console.warn('[push] could not read the launching notification', error);
    return null;
  }
}

function open(router: ReturnType<typeof useRouter>, route: Href) {
  try {
    router.navigate(route);
  } catch (error) {
    console.warn("[push] could not open the notification's screen", error);
  }
}
