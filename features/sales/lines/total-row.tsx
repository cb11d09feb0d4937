import { StyleSheet, Text, View } from 'react-native';
import { type Palette, spacing, type } from '@/ui';

interface TotalRowProps {
  palette: Palette;
  label: string;
  amount: string;
  strong?: boolean;
}

/** One of the figures that lead from priced lines to their total. */
export function TotalRow({ palette, label, amount, strong = false }: TotalRowProps) {
  const look = strong ? type.heading : type.caption;
  return (
    <View style={styles.row}>
      <Text style={[look, { flexShrink: 1, color: strong ? palette.foreground : palette.mutedForeground }]}>
        {label}
      </Text>
      <Text style={[look, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>{amount}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: spacing.md },
});
