import { Platform } from 'react-native';

/**
 * For every scrolling view with text fields: a tap on a button works at once, and a drag puts the keyboard away.
 * A browser reports its own scrolling to a focused field as a drag, which would take the focus off it again.
 */
export const keyboardScroll = {
  keyboardShouldPersistTaps: 'handled',
  keyboardDismissMode: Platform.OS === 'web' ? 'none' : 'on-drag',
} as const;
