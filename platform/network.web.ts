import type { NetworkState } from './network';

export const networkSupported = true;

const state = (): NetworkState => ({ isConnected: navigator.onLine });

export const readNetworkState = async (): Promise<NetworkState> => state();

export function watchNetworkState(listener: (state: NetworkState) => void): () => void {
  const report = () => listener(state());
  window.addEventListener('online', report);
  window.addEventListener('offline', report);
  return () => {
    window.removeEventListener('online', report);
    window.removeEventListener('offline', report);
  };
}
