/*
 * Places pins on an empty panel by projecting their coordinates into its measured size. Nothing is
 * drawn until layout has reported a width. A tap on a pin selects it and opens a callout at the
 * bottom, and a tap on the callout hands its pin to the caller. The selection is kept as an id and
 * looked up in the current pins, so a callout goes away with its pin.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { legible } from '../theme/color';
import { type Palette, radius, spacing, type } from '../theme/theme';
import { Touch } from '../touch';
import type { DrawnPin, MapPin } from './map-pins';
import { placeInFrame } from './map-projection';
import { glyphOffset, PinGlyph } from './pin-glyph';

interface PlainPlotProps {
  palette: Palette;
  /** In the order in which they are drawn. */
  pins: readonly DrawnPin[];
  /**
   * The plot measures only its width, so the caller has to say how high the panel is.
   */
  height: number;
  onPressPin?: (pin: MapPin) => void;
}

/** The pins at their places on a bare panel, for builds without a map. */
export function PlainPlot({ palette, pins, height, onPressPin }: PlainPlotProps) {
  const t = useT();
  const [width, setWidth] = useState(0);
  const [selectedId, setSelectedId] = useState<string | null>(null);
  // With a width of 0 no zoom level could fit the points, so placing waits for the first layout.
  const places = width > 0 ? placeInFrame(pins, width, height) : [];
  // Pins of different kinds may share an id. The search goes through jobs, then people, then the
  // rest, so if a job and a site are both "7", the callout shows the job.
  const callout = ['job', 'person', undefined]
    .map((kind) => pins.find((pin) => pin.id === selectedId && (kind === undefined || pin.kind === kind)))
    .find(Boolean);
  return (
    <View style={{ flex: 1 }} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      {places.map((place, i) => {
        // Places come back in the order of the pins, so one index serves both.
        const pin = pins[i];
        if (!pin) return null;
        // Moves the glyph so that its tip or centre, not its corner, lies on the place: a pin at
        // 180, 110 with an offset of 14, 34 is put at left 166, top 76.
        const offset = glyphOffset(pin.kind);
        // A second tap on the same pin clears the selection and closes the callout.
        const selected = pin.id === selectedId;
        return (
          <Touch
            key={`${pin.kind} ${pin.id}`}
            aria-label={pin.label}
            selected={selected}
            unseen
            hitSlop={12}
            onPress={() => setSelectedId(selected ? null : pin.id)}
            style={{ position: 'absolute', left: place.x - offset.x, top: place.y - offset.y }}
          >
            <PinGlyph palette={palette} kind={pin.kind} selected={selected} />
          </Touch>
        );
      })}
      <Text
        style={{
          position: 'absolute',
          top: 4,
          right: 6,
          fontSize: 9,
          color: legible(palette.mutedForeground, palette.muted),
          pointerEvents: 'none',
        }}
      >
        {t('mobile.pinMap.noBasemap')}
      </Text>
      {callout && (
        <Touch
          onPress={() => onPressPin?.(callout)}
          style={{
            position: 'absolute',
            left: spacing.sm,
            right: spacing.sm,
            bottom: spacing.sm,
            padding: spacing.sm,
            borderWidth: StyleSheet.hairlineWidth,
            borderRadius: radius.sm,
            borderColor: palette.border,
            backgroundColor: palette.card,
          }}
        >
          <Text numberOfLines={1} style={[type.label, { color: palette.foreground }]}>
            {callout.label}
          </Text>
          {callout.detail ? (
            <Text numberOfLines={1} style={[type.caption, { color: palette.mutedForeground }]}>
              {callout.detail}
            </Text>
          ) : null}
        </Touch>
      )}
    </View>
  );
}
