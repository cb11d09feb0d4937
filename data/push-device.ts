import { type MessageKey, makeTranslate, translateNow } from '@/i18n';
import {
  askNotificationPermission,
  dropPushToken,
  notificationPermission,
  pushToken,
  setNotificationChannel,
} from '@/platform/notifications';
import { randomId } from '@/platform/random-id';
import { apiDelete, apiPost } from './api';
import { PUSH_PROJECT } from './config';
import { readJson, writeJson } from './file-store';
import { createLine } from './in-turn';

export type DeviceRegistration =
  | { status: 'registered'; token: string }
  | { status: 'denied' }
  /** `reason` is for the log; the screen prefers the text of `reasonKey`. */
  | { status: 'unsupported'; reason: string; reasonKey?: MessageKey };

const TOKENS_PATH = '/api/mobile/push-tokens';

/** The phone as the push service knows it. */
interface PushDevice {
  /** Its own name there, once it has given up the first. */
  id?: string;
  /** Its member has signed out, and the service may not know that. */
  isLeft: boolean;
}

const DOCUMENT = 'push-device';
const readDevice = async (): Promise<PushDevice> =>
  (await readJson<PushDevice>(DOCUMENT)) ?? { isLeft: false };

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
    await leaveOldAddress();
    token = await pushToken(PUSH_PROJECT, (await readDevice()).id);
  } catch (error) {
    return { status: 'unsupported', reason: error instanceof Error ? error.message : String(error) };
  }
  await apiPost(TOKENS_PATH, { token, platform: 'android' });
  return { status: 'registered', token };
}

const inTurn = createLine();

/**
 * After a sign-out that the service may not have heard of, it goes on sending the member's notifications, with
 * customers' names in them. Nobody may withdraw the phone for them any more, so it takes another address.
 */
export const leaveOldAddress = (): Promise<void> =>
  inTurn(async () => {
    if (!(await readDevice()).isLeft) return;
    await dropPushToken();
    await writeJson(DOCUMENT, { id: randomId(), isLeft: false });
  });

/** Withdraws this phone at the service; a failure is only logged, so that it never keeps a member signed in. */
export async function forgetThisDevice(): Promise<void> {
  if (!PUSH_PROJECT) return;
  try {
    const { granted } = await notificationPermission();
    if (!granted) return;
    const { id } = await readDevice();
    await writeJson(DOCUMENT, { id, isLeft: true });
    await apiDelete(TOKENS_PATH, { token: await pushToken(PUSH_PROJECT, id) });
    await writeJson(DOCUMENT, { ...(await readDevice()), isLeft: false });
  } catch (error) {
    console.warn('[push] could not forget this device', error);
  }
}
