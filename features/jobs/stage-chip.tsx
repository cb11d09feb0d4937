/*
 * Shows a job's stage as a small tinted label, falling back to the given key in muted colours when
 * the stage isn't known.
 */
import { StyleSheet, Text, View } from 'react-native';
import { hexToRgba, type Palette, spacing, textIsLarge, textOnWash, tintOn } from '@/ui';
import type { ResolvedStage } from './workflow-stages';

const styles = StyleSheet.create({
  chip: {
    paddingHorizontal: spacing.sm,
    paddingVertical: 2,
    borderWidth: 1,
    borderRadius: 4,
  },
  label: { fontSize: 12, fontWeight: '500' },
});

interface StageChipProps {
  stage: ResolvedStage | undefined;
  /** Stands in for the label of a stage that the workflow doesn't know. */
  fallbackKey: string;
  palette: Palette;
}

export function StageChip({ stage, fallbackKey, palette }: StageChipProps) {
  const label = stage?.label ?? fallbackKey;
  // The text colour is worked out against the tinted background, since the plain stage colour
  // might be hard to read on it.
  const ink = stage ? tintOn(palette, textOnWash(stage.color, palette)) : palette.mutedForeground;
  // Without a stage there is no colour to convert, so the border falls back to the palette's and
  // the background to transparent.
  return (
    <View
      aria-label={`Stage: ${label}`}
      style={[
        styles.chip,
        {
          maxWidth: textIsLarge() ? 280 : 140,
          borderColor: hexToRgba(stage?.color, 0.4) ?? palette.border,
          backgroundColor: hexToRgba(stage?.color, 0.15) ?? 'transparent',
        },
      ]}
    >
      <Text numberOfLines={1} style={[styles.label, { color: ink }]}>
        {label}
      </Text>
    </View>
  );
}
