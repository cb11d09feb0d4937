import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { type HostInstance, StyleSheet, View } from 'react-native';
import { useT } from '@/data/translation';
import { drawingAsPng, type Ink } from '@/platform/drawn-picture';
import { controlEdge, type Palette, type Point, radius, StrokeCanvas, Strokes } from '@/ui';

/** The same in the dark: the picture goes onto paper. */
const PAPER = '#ffffff';
const INK: Ink = { color: '#000000', width: 2 };

const HEIGHT = 220;
/** Room above and below the writing, and the least that the picture shows: a dot must not fill a page. */
const MARGIN = 12;
const LEAST = 80;

export interface SignaturePadHandle {
  /** The signature as a PNG in a data address; null while there is none. */
  capture: () => Promise<string | null>;
  clear: () => void;
}

interface SignaturePadProps {
  palette: Palette;
  /** Takes all the height that its parent has. */
  fill?: boolean;
  handleRef: Ref<SignaturePadHandle>;
  /** Called with true when a stroke is finished and with false after a clear. */
  onStrokesChange?: (hasStrokes: boolean) => void;
}

interface Stroke {
  path: string;
  top: number;
  bottom: number;
}

/** Where a signer writes with a finger. */
export function SignaturePad({ palette, fill = false, handleRef, onStrokesChange }: SignaturePadProps) {
  const t = useT();
  const [strokes, setStrokes] = useState<Stroke[]>([]);
  const [height, setHeight] = useState(HEIGHT);
  const written = useRef<HostInstance>(null);
  const paths = strokes.map(({ path }) => path);
  const top = Math.max(Math.min(...strokes.map((stroke) => stroke.top)) - MARGIN, 0);
  const bottom = Math.min(Math.max(...strokes.map((stroke) => stroke.bottom)) + MARGIN, height);

  useImperativeHandle(handleRef, () => ({
    async capture() {
      const view = written.current;
      return view && drawingAsPng({ view, strokes: paths, ink: INK, background: PAPER, above: top });
    },
    clear() {
      setStrokes([]);
      onStrokesChange?.(false);
    },
  }));

  return (
    <View
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.frame, { borderColor: controlEdge(palette) }, fill ? { flex: 1 } : { height: HEIGHT }]}
    >
      {strokes.length > 0 && (
        // Behind the pad lies what becomes the picture: as high as the writing, so that it is large on a form.
        <View
          ref={written}
          collapsable={false}
          aria-hidden
          style={[styles.written, { top, height: Math.max(bottom - top, LEAST) }]}
        >
          <View style={[styles.pad, { top: -top }]}>
            <Strokes strokes={paths} ink={INK} />
          </View>
        </View>
      )}
      <View style={[styles.pad, { backgroundColor: PAPER }]}>
        <StrokeCanvas
          label={t('mobile.signaturePad.hint')}
          strokes={paths}
          ink={INK}
          pathOf={pointsToPath}
          onStroke={(path, points) => {
            const heights = points.map(({ y }) => y);
            const stroke = { path, top: Math.min(...heights), bottom: Math.max(...heights) };
            setStrokes((earlier) => [...earlier, stroke]);
            onStrokesChange?.(true);
          }}
        />
      </View>
    </View>
  );
}

/** A tap without a way leaves a dot. */
export function pointsToPath([first, ...rest]: readonly Point[]): string {
  if (!first) return '';
  const way = rest.length > 0 ? rest : [{ x: first.x + 0.1, y: first.y }];
  return [`M${first.x},${first.y}`, ...way.map(({ x, y }) => `L${x},${y}`)].join(' ');
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden', borderWidth: 1, borderRadius: radius.sm, backgroundColor: PAPER },
  written: { position: 'absolute', left: 0, right: 0, backgroundColor: PAPER },
  pad: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
});
