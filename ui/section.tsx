import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Heading } from './card';
import { type Palette, spacing, type } from './theme/theme';

interface SectionProps {
  palette: Palette;
  title?: string;
  /** Stands at the end of the title's line. */
  end?: string | null;
  children: ReactNode;
}

/** A block of a long page, set off from the one above by a line. */
export function Section({ palette, title, end, children }: SectionProps) {
  return (
    <View
      style={{
        gap: spacing.sm,
        paddingTop: spacing.lg,
        borderTopWidth: StyleSheet.hairlineWidth,
        borderTopColor: palette.border,
      }}
    >
      {title && (
        <View style={styles.heading}>
          <Heading palette={palette} style={styles.title}>
            {title}
          </Heading>
          {end && <Text style={[type.label, styles.end, { color: palette.foreground }]}>{end}</Text>}
        </View>
      )}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  title: { flex: 1 },
  end: { fontVariant: ['tabular-nums'] },
});
