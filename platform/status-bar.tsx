import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar as SystemStatusBar } from 'expo-status-bar';
import { setBackgroundColorAsync } from 'expo-system-ui';
import { useEffect } from 'react';

export interface StatusBarProps {
  dark: boolean;
  /** The page's colour, which also shows behind screens while they move. */
  background: string;
}

/** Draws the clock, the signal and the system's buttons in the colour that reads on the app's own page. */
export function StatusBar({ dark, background }: StatusBarProps) {
  useEffect(() => {
    setBackgroundColorAsync(background).catch(() => undefined);
  }, [background]);
  const style = dark ? 'light' : 'dark';
  return (
    <>
      <SystemStatusBar style={style} />
      <NavigationBar style={style} />
    </>
  );
}
