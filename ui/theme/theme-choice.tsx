import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { useColorScheme } from 'react-native';
import { useSession } from '@/data/session';
import { setSystemScheme } from '@/platform/color-scheme';
import { getSecret, setSecret } from '@/platform/secure-store';
import type { Scheme } from './color-tokens';
import { type Palette, paletteFor } from './theme';

const CHOICES = ['light', 'dark', 'system'] as const;
type ThemeChoice = (typeof CHOICES)[number];

export interface ThemePreference {
  choice: ThemeChoice;
  /** The scheme in force. */
  scheme: Scheme;
  setChoice: (choice: ThemeChoice) => void;
}

const STORED_CHOICE = 'dorv.theme';

const ThemeContext = createContext<ThemePreference | null>(null);

const useDeviceScheme = (): Scheme => (useColorScheme() === 'dark' ? 'dark' : 'light');

/** Keeps the choice of light, dark or the device's own scheme; it belongs to the device, not to a member. */
export function ThemeProvider({ children }: { children: ReactNode }) {
  const deviceScheme = useDeviceScheme();
  const [choice, setChoice] = useState<ThemeChoice>('system');
  const chosenHere = useRef(false);

  useEffect(() => {
    let mounted = true;
    getSecret(STORED_CHOICE).then(
      (saved) => {
        const known = CHOICES.find((each) => each === saved);
        if (mounted && known && !chosenHere.current) setChoice(known);
      },
      (error) => console.warn('[theme] could not read the saved theme', error),
    );
    return () => {
      mounted = false;
    };
  }, []);

  useEffect(() => setSystemScheme(choice), [choice]);

  const choose = (next: ThemeChoice) => {
    chosenHere.current = true;
    setChoice(next);
    setSecret(STORED_CHOICE, next).catch((error) => console.warn('[theme] could not save the theme', error));
  };

  return (
    <ThemeContext value={{ choice, scheme: choice === 'system' ? deviceScheme : choice, setChoice: choose }}>
      {children}
    </ThemeContext>
  );
}

/** Outside the provider it follows the device. */
export function useThemePreference(): ThemePreference {
  const scheme = useDeviceScheme();
  return useContext(ThemeContext) ?? { choice: 'system', scheme, setChoice: () => undefined };
}

export function usePalette(): Palette {
  const { scheme } = useThemePreference();
  const { brand } = useSession();
  return paletteFor(scheme, brand);
}
