import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Heading, type Palette, spacing } from '@/ui';

interface SectionProps {
  palette: Palette;
  title?: string;
  children: ReactNode;
}

/** A block of the job's page, set off from the one above by a line. */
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
