import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Palette, spacing, type } from '@/ui';

interface PricedEntryProps {
  palette: Palette;
  name: string;
  detail: string;
  amount: string;
  /** Stands under the amount. */
  state?: ReactNode;
  isFirst: boolean;
  /** It is being removed. */
  leaving?: boolean;
  /** What else is known, and what can be done. */
  children: ReactNode;
}

/** Something of a job that is paid for by itself. */
export function PricedEntry(props: PricedEntryProps) {
  const { palette, name, detail, amount, state, isFirst, leaving = false, children } = props;
  return (
    <View
      style={[
        styles.entry,
        !isFirst && [styles.divided, { borderTopColor: palette.border }],
        leaving && { opacity: 0.4 },
      ]}
    >
      <View style={styles.line}>
        <View style={styles.facts}>
          <Text style={[type.heading, { color: palette.foreground }]}>{name}</Text>
          {detail !== '' && <Text style={[type.caption, { color: palette.mutedForeground }]}>{detail}</Text>}
        </View>
        <View style={styles.end}>
          <Amount palette={palette} text={amount} />
          {state}
        </View>
      </View>
      {children}
    </View>
  );
}

export const Amount = ({ palette, text }: { palette: Palette; text: string }) => (
  <Text style={[type.label, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>{text}</Text>
);

const styles = StyleSheet.create({
  entry: { gap: spacing.sm },
  divided: { paddingTop: spacing.md, borderTopWidth: StyleSheet.hairlineWidth },
  line: { flexDirection: 'row', gap: spacing.md },
  facts: { flex: 1, minWidth: 0, gap: 2 },
  end: { alignItems: 'flex-end', gap: spacing.xs },
});
