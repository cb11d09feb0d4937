import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Palette, spacing, type } from '@/ui';

interface SectionProps {
  palette: Palette;
  title: string;
  children: ReactNode;
}

/** A titled block of the job's page, set off from the one above by a line. */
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
      <Text
        role="heading"
        style={[type.overline, { color: palette.mutedForeground, textTransform: 'uppercase' }]}
      >
        {title}
      </Text>
      {children}
    </View>
  );
}
