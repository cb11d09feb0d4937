import type { Theme } from 'expo-router';
import { type Palette, tintOn } from '@/ui';

const font = (fontWeight: '400' | '600' | '700') => ({ fontFamily: 'System', fontWeight });
const fonts = { regular: font('400'), medium: font('600'), bold: font('600'), heavy: font('700') };

/** Headers and tab bars in the app's own colours and letters; without it they would bring their own. */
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
