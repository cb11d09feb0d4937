/*
 * Plays sign-in and sign-out on a fake phone and a fake service, with IndexedDB held in memory.
 * The one `device` object is both the permission answer and the record of what the phone was
 * asked, so a test steers the code by setting its fields. The stored device record and the calls
 * of `drop` are not reset between tests, so a sign-out left unfinished in one test is still there
 * in the next.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import { apiDelete, apiPost } from './api';
import { forgetThisDevice, leaveOldAddress, registerThisDevice } from './push-device';

const device = vi.hoisted(() => ({
  granted: false,
  canAsk: true,
  asked: 0,
  channels: [] as string[],
  drop: vi.fn(),
}));
// With an empty project, registering and withdrawing would both return before they reach the phone
// or the service.
vi.mock('./config', () => ({ PUSH_PROJECT: 'project' }));
vi.mock('./api', () => ({ apiPost: vi.fn(), apiDelete: vi.fn() }));
vi.mock('@/platform/notifications', () => ({
  notificationPermission: async () => device,
  async askNotificationPermission() {
    device.asked++;
    device.granted = true;
    return device;
  },
  setNotificationChannel: async (id: string, name: string) => void device.channels.push(`${id}: ${name}`),
  // The token spells out the id it was made for, so a new address shows in what is posted.
  pushToken: async (project: string, id = 'the phone') => `${project}: ${id}`,
  dropPushToken: device.drop,
}));

beforeEach(() => {
  // The mocks hold on to this very object, so its fields are overwritten rather than the object
  // replaced.
  Object.assign(device, { granted: false, canAsk: true, asked: 0, channels: [] });
  vi.mocked(apiPost).mockReset();
  vi.mocked(apiDelete).mockReset();
});

test('the phone is registered once the member allows it, and withdrawn again', async () => {
  expect(await registerThisDevice()).toEqual({ status: 'denied' });
  expect(await registerThisDevice({ promptIfNeeded: true })).toEqual({
    status: 'registered',
    token: 'project: the phone',
  });
  expect(device).toMatchObject({ asked: 1, channels: ['default: Job updates'] });
  const body = { token: 'project: the phone', platform: 'android' };
  expect(vi.mocked(apiPost).mock.calls).toEqual([['/api/mobile/push-tokens', body]]);

  await forgetThisDevice();
  expect(apiDelete).toHaveBeenCalledWith('/api/mobile/push-tokens', { token: 'project: the phone' });
});

test('a system that may not ask any more is not asked', async () => {
  device.canAsk = false;
  expect(await registerThisDevice({ promptIfNeeded: true })).toEqual({ status: 'denied' });
  await forgetThisDevice();
  // Permission was never granted, so `forgetThisDevice` returns before it writes or deletes
  // anything.
  expect([device.asked, device.channels, vi.mocked(apiDelete).mock.calls]).toEqual([0, [], []]);
});

test('a service out of reach fails the registration, but never the sign-out', async () => {
  device.granted = true;
  vi.mocked(apiPost).mockRejectedValue(new Error('offline'));
  vi.mocked(apiDelete).mockRejectedValue(new Error('offline'));
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await expect(registerThisDevice()).rejects.toThrow('offline');
  await forgetThisDevice();
  expect(warn).toHaveBeenCalledOnce();
});

test('a phone that was left without a signal takes another address before it registers for the next member', async () => {
  device.granted = true;
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  vi.mocked(apiDelete).mockRejectedValue(new Error('offline'));
  // The phone is marked as left before the delete is tried, so the failed delete leaves that mark
  // behind.
  await forgetThisDevice();

  // The phone's own way out needs a signal, too.
  device.drop.mockRejectedValueOnce(new Error('offline'));
  // The drop fails before the new id is written, so the mark stays and the registration below
  // tries again.
  await expect(leaveOldAddress()).rejects.toThrow('offline');
  expect(await registerThisDevice()).toMatchObject({ status: 'registered' });
  expect(device.drop).toHaveBeenCalledTimes(2);
  const [[, registered] = []] = vi.mocked(apiPost).mock.calls;
  expect(registered).not.toMatchObject({ token: 'project: the phone' });

  // The new id is stored by now and the mark is gone, so the same token is posted without a third
  // drop.
  await registerThisDevice();
  expect(vi.mocked(apiPost)).toHaveBeenLastCalledWith(expect.anything(), registered);
  expect(device.drop).toHaveBeenCalledTimes(2);
});
