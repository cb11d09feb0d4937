import type { Theme } from 'expo-router';
import { PixelRatio, Platform } from 'react-native';
import { type Palette, tintOn } from '@/ui';

const font = (fontWeight: '400' | '600' | '700') => ({ fontFamily: 'System', fontWeight });
const fonts = { regular: font('400'), medium: font('600'), bold: font('600'), heavy: font('700') };

/** The phone's own headers in the app's colours and letters; without it they would bring theirs. */
export const navigationTheme = (palette: Palette): Theme => ({
  dark: palette.isDark,
  colors: {
    primary: tintOn(palette, palette.primary),
    background: palette.background,
    card: palette.background,
    text: palette.foreground,
    border: palette.border,
    notification: palette.destructive,
  },
  fonts,
});

const TITLE = Platform.OS === 'web' ? 18 : 20;
const MOST_GROWTH = 1.3;

/** The header has one line and keeps its height: its title grows with the phone's text only as far as that allows. */
export function headerTitleStyle() {
  const scale = PixelRatio.getFontScale();
  return { fontSize: (TITLE * Math.min(scale, MOST_GROWTH)) / scale };
}
