import { Text, View } from 'react-native';
import { Card, DetailRow, formatCurrency, type Palette, type } from '@/ui';

interface AmountRowProps {
  palette: Palette;
  label: string;
  cents: number;
  currency: string;
}

export const AmountRow = ({ palette, label, cents, currency }: AmountRowProps) => (
  <DetailRow numeric palette={palette} label={label} value={formatCurrency(cents, currency)} />
);

/** What the rows above come to. */
export function ResultRow({ palette, label, cents, currency, color }: AmountRowProps & { color?: string }) {
  return (
    <View
      accessible
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'baseline',
        justifyContent: 'space-between',
      }}
    >
      <Text style={[type.heading, { color: palette.foreground }]}>{label}</Text>
      <Text style={[type.title, { fontVariant: ['tabular-nums'], color: color ?? palette.foreground }]}>
        {formatCurrency(cents, currency)}
      </Text>
    </View>
  );
}

/** What to know before the figures below are believed. */
export function Remark({ palette, title, body }: { palette: Palette; title: string; body: string }) {
  return (
    <Card palette={palette} tone="warn">
      <Text style={[type.heading, { color: palette.foreground }]}>{title}</Text>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{body}</Text>
    </Card>
  );
}
