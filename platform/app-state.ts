import { AppState } from 'react-native';

/** Whether the app is in the front; in a browser, whether its page is visible. */
export const appIsActive = (): boolean => AppState.currentState === 'active';

export function watchAppState(listener: (active: boolean) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => listener(state === 'active'));
  return () => subscription.remove();
}
