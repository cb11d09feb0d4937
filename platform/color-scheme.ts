import { Appearance } from 'react-native';

/** Makes the system's own dialogs and keyboard follow the app's theme. */
export function setSystemScheme(choice: 'light' | 'dark' | 'system'): void {
  Appearance.setColorScheme(choice === 'system' ? 'auto' : choice);
}
