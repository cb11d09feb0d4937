import type { ReactElement, ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { type Palette, spacing, textIsLarge, touch, type } from './theme';

const tabular = { fontVariant: ['tabular-nums'] } as const;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: touch.min,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
  },
  texts: { flex: 1, gap: 2 },
  end: { flexShrink: 0, maxWidth: '50%', alignItems: 'flex-end', gap: spacing.xs },
  stacked: { flexDirection: 'column', alignItems: 'stretch', gap: spacing.xs },
  endBelow: { maxWidth: '100%', flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth },
  detail: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.lg, minHeight: touch.min / 2 },
  // On the value's line height, the first lines of both stand level.
  detailLabel: { flexShrink: 1, maxWidth: '60%', lineHeight: type.body.lineHeight },
  detailValue: { flex: 1, minWidth: 0, textAlign: 'right' },
});

interface ListRowProps {
  palette: Palette;
  title: string;
  subtitle?: string | null;
  trailing?: ReactNode;
  meta?: string | null;
  onPress?: () => void;
  onLongPress?: () => void;
  /** The last row of a group has no line under it. */
  last?: boolean;
}

export function ListRow({
  palette,
  title,
  subtitle,
  trailing,
  meta,
  onPress,
  onLongPress,
  last = false,
}: ListRowProps) {
  const quiet = [type.caption, { color: palette.mutedForeground }];
  const large = textIsLarge();
  const lines = large ? 2 : 1;
  const frame = [
    styles.row,
    large && styles.stacked,
    !last && [styles.divided, { borderBottomColor: palette.border }],
  ];
  const content = (
    <>
      <View style={[styles.texts, large && { flex: undefined }]}>
        <Text numberOfLines={lines} style={[type.heading, { color: palette.foreground }]}>
          {title}
        </Text>
        {subtitle ? (
          <Text numberOfLines={lines} style={quiet}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      {trailing || meta ? (
        <View style={[styles.end, large && styles.endBelow]}>
          {trailing}
          {meta ? <Text style={[quiet, tabular]}>{meta}</Text> : null}
        </View>
      ) : null}
    </>
  );
  if (!onPress && !onLongPress) return <View style={frame}>{content}</View>;
  return (
    <Pressable
      role="button"
      onPress={onPress}
      onLongPress={onLongPress}
      style={({ pressed }) => [frame, { outlineOffset: -2 }, pressed && { backgroundColor: palette.muted }]}
    >
      {content}
    </Pressable>
  );
}

interface DetailRowProps {
  palette: Palette;
  label: string;
  value: string | ReactElement;
  /** Lines the digits up with those of the rows above and below. */
  numeric?: boolean;
}

export function DetailRow({ palette, label, value, numeric = false }: DetailRowProps) {
  const large = textIsLarge();
  return (
    <View style={[styles.detail, large && styles.stacked]}>
      <Text style={[type.label, !large && styles.detailLabel, { color: palette.mutedForeground }]}>
        {label}
      </Text>
      {typeof value === 'string' ? (
        <Text
          style={[
            type.body,
            large ? undefined : styles.detailValue,
            { color: palette.foreground },
            numeric && tabular,
          ]}
        >
          {value}
        </Text>
      ) : (
        value
      )}
    </View>
  );
}
