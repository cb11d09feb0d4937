import { Text, View } from 'react-native';
import { blend, hexToRgba, legible } from './color';
import { type Palette, spacing, textIsLarge, textOnWash } from './theme';

const toneTokens = {
  neutral: 'mutedForeground',
  success: 'success',
  warning: 'warning',
  danger: 'destructive',
} as const;

export type BadgeTone = keyof typeof toneTokens;

interface BadgeProps {
  palette: Palette;
  label: string;
  tone?: BadgeTone;
  /** Has the page's width to itself, so that long words are not cut. */
  wide?: boolean;
}

const WASH = 0.15;

export function Badge({ palette, label, tone = 'neutral', wide = false }: BadgeProps) {
  const tint = palette[toneTokens[tone]];
  const ink = legible(textOnWash(tint, palette), blend(palette.card, tint, WASH));
  return (
    <View
      style={{
        maxWidth: wide ? '100%' : textIsLarge() ? 280 : 140,
        paddingHorizontal: spacing.sm,
        paddingVertical: 2,
        borderWidth: 1,
        borderRadius: 4,
        borderColor: hexToRgba(tint, 0.4) ?? tint,
        backgroundColor: hexToRgba(tint, WASH) ?? undefined,
      }}
    >
      <Text numberOfLines={1} style={{ fontSize: 12, fontWeight: '500', color: ink }}>
        {label}
      </Text>
    </View>
  );
}
