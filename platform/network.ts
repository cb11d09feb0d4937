import { addNetworkStateListener, getNetworkStateAsync } from 'expo-network';

/** Either answer may be unknown. */
export interface NetworkState {
  isConnected?: boolean;
  isInternetReachable?: boolean;
}

export const networkSupported = true;

export const readNetworkState = (): Promise<NetworkState> => getNetworkStateAsync();

export function watchNetworkState(listener: (state: NetworkState) => void): () => void {
  const subscription = addNetworkStateListener(listener);
  return () => subscription.remove();
}
