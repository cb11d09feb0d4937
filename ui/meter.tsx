/*
 * Draws a thin bar filled to a percentage and reports the same figure to screen readers.
 */
import { View } from 'react-native';
import { type Tone, toneColor } from './card';
import { type Palette, radius, tintOn } from './theme/theme';

interface MeterProps {
  palette: Palette;
  percent: number;
  /** What the bar measures, for the screen reader. */
  name: string;
  tone?: Tone;
}

export function Meter({ palette, percent, name, tone = 'default' }: MeterProps) {
  // Rounded and held between 0 and 100, so 104.6 gives 100 and -3 gives 0. One value feeds both
  // the width and the spoken figure, which therefore can't differ.
  const filled = Math.min(100, Math.max(0, Math.round(percent)));
  // A tone without a colour of its own falls back to the primary tint.
  return (
    <View
      accessible
      role="progressbar"
      aria-label={name}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={filled}
      style={{ height: 6, borderRadius: radius.pill, backgroundColor: palette.muted, overflow: 'hidden' }}
    >
      <View
        style={{
          width: `${filled}%`,
          height: '100%',
          borderRadius: radius.pill,
          backgroundColor: toneColor(palette, tone) ?? tintOn(palette, palette.primary),
        }}
      />
    </View>
  );
}
