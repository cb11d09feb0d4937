import { type MessageKey, makeTranslate, translateNow } from '@/i18n';
import {
  askNotificationPermission,
  notificationPermission,
  pushToken,
  setNotificationChannel,
} from '@/platform/notifications';
import { apiDelete, apiPost } from './api';
import { PUSH_PROJECT } from './config';

export type DeviceRegistration =
  | { status: 'registered'; token: string }
  | { status: 'denied' }
  /** `reason` is for the log; the screen prefers the text of `reasonKey`. */
  | { status: 'unsupported'; reason: string; reasonKey?: MessageKey };

const TOKENS_PATH = '/api/mobile/push-tokens';

/** Has the service send the signed-in member's notifications to this phone. */
export async function registerThisDevice({ promptIfNeeded = false } = {}): Promise<DeviceRegistration> {
  if (!PUSH_PROJECT) {
    const reasonKey = 'mobile.push.noProjectId';
    return { status: 'unsupported', reason: makeTranslate('en')(reasonKey), reasonKey };
  }
  let permission = await notificationPermission();
  if (!permission.granted && promptIfNeeded && permission.canAsk) {
    permission = await askNotificationPermission();
  }
  if (!permission.granted) return { status: 'denied' };

  await setNotificationChannel('default', translateNow('mobile.push.channel'));
  let token: string;
  try {
    token = await pushToken(PUSH_PROJECT);
  } catch (error) {
    return { status: 'unsupported', reason: error instanceof Error ? error.message : String(error) };
  }
  await apiPost(TOKENS_PATH, { token, platform: 'android' });
  return { status: 'registered', token };
}

/** Withdraws this phone at the service; a failure is only logged, so that it never keeps a member signed in. */
export async function forgetThisDevice(): Promise<void> {
  if (!PUSH_PROJECT) return;
  try {
    const { granted } = await notificationPermission();
    if (granted) await apiDelete(TOKENS_PATH, { token: await pushToken(PUSH_PROJECT) });
  } catch (error) {
    console.warn('[push] could not forget this device', error);
  }
}
