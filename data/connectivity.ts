import { onlineManager } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { type NetworkState, networkSupported, readNetworkState, watchNetworkState } from '@/platform/network';
import { answerWithin } from './answer-within';

const ANSWER_LIMIT = 2000;

const reachable = ({ isInternetReachable, isConnected }: NetworkState): boolean =>
  isInternetReachable ?? isConnected ?? true;

export function reportConnectivitySupport(): void {
  if (!networkSupported) console.warn('[offline] no network module in this build -- assuming always online');
}

/** Whether the internet can be reached now; a phone that takes long to say counts as offline. */
export async function isOnline(): Promise<boolean> {
  if (!networkSupported) return true;
  try {
    return await answerWithin(ANSWER_LIMIT, readNetworkState().then(reachable), false);
  } catch {
    return onlineManager.isOnline();
  }
}

/** Whether the phone is online, as `watchConnectivity` sees it. */
export const useIsOnline = (): boolean =>
  useSyncExternalStore(
    (listener) => onlineManager.subscribe(listener),
    () => onlineManager.isOnline(),
    () => true,
  );

/** Tells the listener, and the query cache, whether the internet can be reached: now and on every change. */
export function watchConnectivity(listener: (online: boolean) => void): () => void {
  let stopped = false;
  let unwatch: (() => void) | undefined;

  function apply(state: NetworkState) {
    if (stopped) return;
    const online = reachable(state);
    onlineManager.setOnline(online);
    listener(online);
  }

  async function start() {
    try {
      apply(await readNetworkState());
      if (!stopped) unwatch = watchNetworkState(apply);
    } catch {
      if (!stopped) onlineManager.setOnline(true);
    }
  }

  if (networkSupported) void start();
  else onlineManager.setOnline(true);
  return () => {
    stopped = true;
    unwatch?.();
  };
}
