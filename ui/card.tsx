import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { elevation, type Palette, radius, spacing, type } from './theme';

export type Tone = 'default' | 'good' | 'warn' | 'bad';

const toneTokens = { good: 'success', warn: 'warning', bad: 'destructive' } as const;

/** The colour of a tone, or none for the tone that says nothing. */
export const toneColor = (palette: Palette, tone: Tone): string | undefined =>
  tone === 'default' ? undefined : palette[toneTokens[tone]];

interface CardProps {
  palette: Palette;
  title?: string;
  /** Stands at the end of the title's line. */
  action?: ReactNode;
  children?: ReactNode;
  /** For list rows, which run from edge to edge. */
  rows?: boolean;
  tone?: Tone;
  style?: StyleProp<ViewStyle>;
}

export function Card({ palette, title, action, children, rows = false, tone = 'default', style }: CardProps) {
  const rail = toneColor(palette, tone);
  return (
    <View
      style={[
        { backgroundColor: palette.card, borderRadius: radius.md },
        elevation(palette, 'card'),
        rows ? { overflow: 'hidden' } : { padding: spacing.lg, gap: spacing.md },
        rail !== undefined && { overflow: 'hidden' },
        style,
      ]}
    >
      {title !== undefined && (
        <View
          style={[
            { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
            rows && { paddingHorizontal: spacing.lg, paddingTop: spacing.lg },
          ]}
        >
          <Heading palette={palette} style={{ flex: 1 }}>
            {title}
          </Heading>
          {action}
        </View>
      )}
      {children}
      {rail !== undefined && (
        <View
          style={{
            position: 'absolute',
            left: 0,
            top: 0,
            bottom: 0,
            width: 4,
            backgroundColor: rail,
            pointerEvents: 'none',
          }}
        />
      )}
    </View>
  );
}

/** The quiet capitals that name a group of things. */
export function SectionHeading({ palette, children }: { palette: Palette; children: string }) {
  return (
    <Heading palette={palette} style={{ paddingHorizontal: spacing.lg, paddingTop: spacing.lg }}>
      {children}
    </Heading>
  );
}

interface HeadingProps {
  palette: Palette;
  style?: StyleProp<ViewStyle>;
  children: string;
}

export function Heading({ palette, style, children }: HeadingProps) {
  return (
    <Text
      role="heading"
      style={[type.overline, { color: palette.mutedForeground, textTransform: 'uppercase' }, style]}
    >
      {children}
    </Text>
  );
}
