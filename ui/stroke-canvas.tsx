import { useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { Path, Svg } from '@/platform/drawing';
import type { Ink } from '@/platform/drawn-picture';

/** Measured from the canvas's top left corner. */
export interface Point {
  x: number;
  y: number;
}

interface StrokesProps {
  /** Vector paths, in drawing order. */
  strokes: readonly string[];
  ink: Ink;
}

/** Shows strokes over whatever lies below, without taking touches. */
export function Strokes({ strokes, ink }: StrokesProps) {
  return (
    <View style={[StyleSheet.absoluteFill, styles.deaf]}>
      <Svg width="100%" height="100%">
        {strokes.map((path, place) => (
          <Path
            // biome-ignore lint/suspicious/noArrayIndexKey: strokes only come and go at the end
            key={place}
            d={path}
            stroke={ink.color}
            strokeWidth={ink.width}
            strokeLinecap="round"
            strokeLinejoin="round"
            fill="none"
          />
        ))}
      </Svg>
    </View>
  );
}

interface StrokeCanvasProps extends StrokesProps {
  /** Names the canvas for the screen reader. */
  label: string;
  /** The vector path of one finger's way; an empty one is no stroke. */
  pathOf: (points: readonly Point[]) => string;
  onStroke: (path: string, points: readonly Point[]) => void;
}

/** Fills its parent and is drawn on with a finger. What lies around it doesn't move meanwhile. */
export function StrokeCanvas({ label, strokes, ink, pathOf, onStroke }: StrokeCanvasProps) {
  const finger = useRef<{ id: string; points: Point[] }>(null);
  const [drawing, setDrawing] = useState('');

  function follow({ nativeEvent }: GestureResponderEvent) {
    const { current } = finger;
    // A palm that touches the glass meanwhile draws nothing.
    const touches = nativeEvent.touches ?? [];
    const touch = touches.find(({ identifier }) => String(identifier) === current?.id) ?? nativeEvent;
    if (!current || String(touch.identifier) !== current.id) return;
    current.points.push({ x: touch.locationX, y: touch.locationY });
    setDrawing(pathOf(current.points));
  }

  function lift() {
    const points = finger.current?.points ?? [];
    finger.current = null;
    setDrawing('');
    const path = pathOf(points);
    if (path !== '') onStroke(path, points);
  }

  return (
    <View
      aria-label={label}
      role="img"
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={(event) => {
        finger.current = { id: String(event.nativeEvent.identifier), points: [] };
        follow(event);
        // The page around it must not scroll.
        return true;
      }}
      onResponderMove={follow}
      onResponderRelease={lift}
      onResponderTerminate={lift}
      style={[StyleSheet.absoluteFill, styles.canvas]}
    >
      <Strokes strokes={drawing === '' ? strokes : [...strokes, drawing]} ink={ink} />
    </View>
  );
}

const styles = StyleSheet.create({
  // In a browser this works from a style sheet alone.
  deaf: { pointerEvents: 'none' },
  canvas: { touchAction: 'none', userSelect: 'none', cursor: 'crosshair' },
});
