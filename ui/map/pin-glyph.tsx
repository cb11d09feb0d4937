/*
 * Draws the glyph of a pin from plain views and a small SVG icon. A badge is a disc centred on its
 * point, any other kind a disc with a triangle below whose tip is the point. Whoever places a
 * glyph by its top left corner subtracts the offset given here, so sizes and offsets come from the
 * same two constants.
 */
import { View } from 'react-native';
import { Circle, Path, Rect, Svg } from '@/platform/drawing';
import { type Palette, radius } from '../theme/theme';
import {
  isMapBadge,
  knownPinKind,
  MAP_PIN_COLOUR,
  MAP_PIN_ICONS,
  MAP_PIN_INK,
  type PinShape,
} from './map-pins';

interface PinProps {
  palette: Palette;
  kind: string;
}

const BADGE = { width: 30, height: 30 };
/**
 * The disc is 28 high, the triangle adds 8 and overlaps the disc by 2: 28 + 8 - 2 = 34. Changing
 * one of these moves the tip away from the marked point.
 */
const PIN = { width: 28, height: 34 };

/** How far the glyph's top left corner lies from the point that it marks. */
export const glyphOffset = (kind: string) =>
  isMapBadge(kind) ? { x: BADGE.width / 2, y: BADGE.height / 2 } : { x: PIN.width / 2, y: PIN.height };

export function PinGlyph({ palette, kind, selected = false }: PinProps & { selected?: boolean }) {
  // A kind without a colour entry gets the colour of a site. The triangle takes the same fill, so
  // that it looks like one piece with the disc.
  const fill = palette[MAP_PIN_COLOUR[knownPinKind(kind)] ?? 'mapSite'];
  const badge = isMapBadge(kind);
  const size = badge ? BADGE.width : PIN.width;
  return (
    <View
      style={[badge ? BADGE : PIN, { alignItems: 'center' }, selected && { transform: [{ scale: 1.15 }] }]}
    >
      <View
        style={{
          width: size,
          height: size,
          alignItems: 'center',
          justifyContent: 'center',
          borderWidth: 2,
          borderRadius: radius.pill,
          borderColor: palette[MAP_PIN_INK],
          backgroundColor: fill,
        }}
      >
        <PinIcon palette={palette} kind={kind} size={badge ? 16 : 15} />
      </View>
      {!badge && (
        <View
          style={{
            marginTop: -2,
            borderLeftWidth: 6,
            borderRightWidth: 6,
            borderTopWidth: 8,
            borderLeftColor: 'transparent',
            borderRightColor: 'transparent',
            borderTopColor: fill,
          }}
        />
      )}
    </View>
  );
}

/**
 * Icons are drawn on a 24 by 24 grid and scaled to the size. A kind without shapes leaves the disc
 * empty. Each shape's JSON is its key, so one icon can't hold the same shape twice.
 */
export function PinIcon({ palette, kind, size }: PinProps & { size: number }) {
  const ink = palette[MAP_PIN_INK];
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      {MAP_PIN_ICONS[knownPinKind(kind)]?.map((shape) => (
        <Shape key={JSON.stringify(shape)} shape={shape} ink={ink} />
      ))}
    </Svg>
  );
}

/**
 * The tag only picks the element; what remains of the shape is spread on it as its geometry. An
 * unknown tag draws nothing.
 */
function Shape({ shape: { tag, ...place }, ink }: { shape: PinShape; ink: string }) {
  const outline = {
    fill: 'none',
    stroke: ink,
    strokeWidth: 2,
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
  } as const;
  if (tag === 'path') return <Path {...place} {...outline} />;
  if (tag === 'circle') return <Circle {...place} {...outline} />;
  if (tag === 'rect') return <Rect {...place} {...outline} />;
  return null;
}
