import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Heading } from './card';
import { type Palette, spacing } from './theme';

interface SectionProps {
  palette: Palette;
  title?: string;
  children: ReactNode;
}

/** A block of a long page, set off from the one above by a line. */
export function Section({ palette, title, children }: SectionProps) {
  return (
    <View
      style={{
        gap: spacing.sm,
        paddingTop: spacing.lg,
        borderTopWidth: StyleSheet.hairlineWidth,
        borderTopColor: palette.border,
      }}
    >
      {title && <Heading palette={palette}>{title}</Heading>}
      {children}
    </View>
  );
}
