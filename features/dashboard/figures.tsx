import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { say } from '@/i18n';
import type { DashboardFigure, DashboardPayload, FigureFormat } from '@/rules/schemas/dashboard-payload';
import {
  formatCurrency,
  formatNumber,
  formatPercent,
  Meter,
  type Palette,
  radius,
  spacing,
  textIsLarge,
  type,
} from '@/ui';

type Format = (value: number, format?: FigureFormat) => string;

/** Money comes in cents of the business's currency. */
export const figuresIn =
  (currency: string): Format =>
  (value, format) => {
    if (format === 'currency') return formatCurrency(value, currency);
    return format === 'percent' ? formatPercent(Math.round(value)) : formatNumber(value);
  };

export interface Stat {
  id: string;
  title: string;
  payload: Extract<DashboardPayload, { kind: 'stat' }>;
}

const TONES = { good: 'success', warn: 'warning', bad: 'destructive' } as const;

interface StatsProps {
  palette: Palette;
  stats: Stat[];
  format: Format;
}

/** Single figures that follow each other share out the page's width. */
export const Stats = ({ palette, stats, format }: StatsProps) => (
  <View style={styles.stats}>
    {stats.map(({ id, title, payload }) => {
      const { value, format: unit, caption, tone = 'default', meterPercent } = payload;
      const rail = tone === 'default' ? palette.border : palette[TONES[tone]];
      return (
        <View
          key={id}
          style={[styles.stat, { borderLeftColor: rail }, textIsLarge() && { flexBasis: '100%' }]}
        >
          {/* The figure first: a long title would push it out of line with the next one. */}
          <Text
            numberOfLines={1}
            adjustsFontSizeToFit
            style={[type.title, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}
          >
            {format(value, unit)}
          </Text>
          <Text style={[type.caption, { color: palette.foreground }]}>{title}</Text>
          {caption ? <Text style={[type.caption, { color: palette.mutedForeground }]}>{caption}</Text> : null}
          {typeof meterPercent === 'number' && (
            <View style={{ marginTop: spacing.xs }}>
              <Meter palette={palette} name={title} percent={meterPercent} tone={tone} />
            </View>
          )}
        </View>
      );
    })}
  </View>
);

interface FiguresProps {
  palette: Palette;
  figures: DashboardFigure[];
  format: Format;
}

export function Figures({ palette, figures, format }: FiguresProps) {
  const t = useT();
  return (
    <View style={styles.figures}>
      {figures.map(({ label, value, format: unit }) => (
        <View key={say(t, label)} style={{ flex: unit === 'currency' ? 1.5 : 1 }}>
          <Text
            numberOfLines={1}
            adjustsFontSizeToFit
            style={[type.title, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}
          >
            {format(value, unit)}
          </Text>
          <Text
            numberOfLines={textIsLarge() ? 3 : 2}
            style={[type.caption, { color: palette.mutedForeground }]}
          >
            {say(t, label)}
          </Text>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  stats: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.lg, rowGap: spacing.xl },
  stat: {
    flexGrow: 1,
    flexBasis: '40%',
    minWidth: 0,
    paddingLeft: spacing.md,
    borderLeftWidth: 3,
    borderRadius: radius.sm / 3,
  },
  figures: { flexDirection: 'row', gap: spacing.md },
});
