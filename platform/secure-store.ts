import * as SecureStore from 'expo-secure-store';

const BUSY_MS = 1000;

/** The phone's key store may be busy, above all as the phone or the app starts: it is asked once more. */
const patiently = <Result>(ask: () => Promise<Result>): Promise<Result> =>
  ask().catch(async () => {
    await new Promise((resolve) => setTimeout(resolve, BUSY_MS));
    return ask();
  });

export const getSecret = (key: string): Promise<string | null> =>
  patiently(() => SecureStore.getItemAsync(key));
export const setSecret = (key: string, value: string): Promise<void> =>
  patiently(() => SecureStore.setItemAsync(key, value));
export const deleteSecret = (key: string): Promise<void> => patiently(() => SecureStore.deleteItemAsync(key));
