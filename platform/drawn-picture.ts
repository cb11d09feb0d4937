import type { HostInstance } from 'react-native';
import { captureRef } from 'react-native-view-shot';

export interface Ink {
  color: string;
  width: number;
}

/** What a member has drawn, and on what. */
export interface Drawing {
  /** The view that shows it, as large as the picture is to be. */
  view: HostInstance;
  /** Vector paths in the view's own measure. */
  strokes: readonly string[];
  ink: Ink;
  background: string;
  /** The address of the photo under the strokes: whole, and in the middle. */
  photo?: string;
  /** How far above the view the strokes' own canvas begins. */
  above?: number;
}

/** The drawing as a PNG in a data address. A phone takes it off the screen. */
export const drawingAsPng = ({ view }: Drawing): Promise<string> =>
  captureRef(view, { format: 'png', quality: 1, result: 'data-uri' });

/** The drawing as a JPEG file. */
export const drawingAsJpeg = ({ view }: Drawing): Promise<string> =>
  captureRef(view, { format: 'jpg', quality: 0.9, result: 'tmpfile' });
