import { StatusBar as SystemStatusBar } from 'expo-status-bar';
import { setBackgroundColorAsync } from 'expo-system-ui';
import { useEffect } from 'react';

export interface StatusBarProps {
  dark: boolean;
  /** The page's colour, which also shows behind screens while they move. */
  background: string;
}

/** Writes the clock and the signal in the colour that reads on the app's own page. */
export function StatusBar({ dark, background }: StatusBarProps) {
  useEffect(() => {
    setBackgroundColorAsync(background).catch(() => undefined);
  }, [background]);
  return <SystemStatusBar style={dark ? 'light' : 'dark'} />;
}
