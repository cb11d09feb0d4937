/*
 * Lays out a bar with a line above it for the controls below a scrolling page.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBottomInset } from './bottom-edge';
import { type Palette, spacing } from './theme/theme';

/** What stays in reach below a page that scrolls. */
export function PageFooter({ palette, children }: { palette: Palette; children: ReactNode }) {
  // Added to the padding rather than set as a margin, so the background reaches the screen's edge
  // while the children stay clear of it.
  const bottom = useBottomInset();
  return (
    <View
      style={{
        gap: spacing.sm,
        paddingHorizontal: spacing.lg,
        paddingTop: spacing.md,
        paddingBottom: spacing.lg + bottom,
        backgroundColor: palette.background,
        borderTopWidth: StyleSheet.hairlineWidth,
        borderTopColor: palette.border,
      }}
    >
      {children}
    </View>
  );
}
