import { onlineManager } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import * as network from '@/platform/network';
import { isOnline, watchConnectivity } from './connectivity';

vi.mock('@/platform/network', { spy: true });

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  onlineManager.setOnline(true);
});

test.each([
  [{ isInternetReachable: false, isConnected: true }, false],
  [{ isConnected: true }, true],
  [{ isConnected: false }, false],
  [{}, true],
])('%o is online: %s', async (state, online) => {
  vi.mocked(network.readNetworkState).mockResolvedValueOnce(state);
  expect(await isOnline()).toBe(online);
});

test('a phone that takes longer than two seconds to say is offline; one that can not say is as before', async () => {
  vi.mocked(network.readNetworkState).mockReturnValueOnce(new Promise(() => undefined));
  const answer = isOnline();
  await vi.advanceTimersByTimeAsync(2000);
  expect(await answer).toBe(false);

  onlineManager.setOnline(false);
  vi.mocked(network.readNetworkState).mockRejectedValueOnce(new Error('No such service'));
  expect(await isOnline()).toBe(false);
});

test('changes reach the listener and the query cache until the watch is stopped', async () => {
  const listener = vi.fn();
  const stop = watchConnectivity(listener);
  await vi.waitFor(() => expect(listener).toHaveBeenLastCalledWith(true));

  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  expect(listener).toHaveBeenLastCalledWith(false);
  expect(onlineManager.isOnline()).toBe(false);

  stop();
  vi.restoreAllMocks();
  window.dispatchEvent(new Event('online'));
  expect(listener).toHaveBeenCalledTimes(2);
  expect(onlineManager.isOnline()).toBe(false);
});
