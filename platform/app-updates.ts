import { fetchUpdateAsync, isEnabled, reloadAsync, useUpdates } from 'expo-updates';

/** Whether this build takes updates of its script over the air. */
export const updatesEnabled = isEnabled;

/** Whether an update has been downloaded and waits for the next start. */
export const useWaitingUpdate = (): boolean => useUpdates().isUpdatePending;

/** Downloads the newest published update; tells whether there was a new one. */
export const fetchUpdate = async (): Promise<boolean> => (await fetchUpdateAsync()).isNew;

/** Starts the app again, on the newest update that has been downloaded. */
export const restartApp = (): Promise<void> => reloadAsync();
