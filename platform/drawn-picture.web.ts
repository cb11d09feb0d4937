import type { Drawing } from './drawn-picture';

export const drawingAsPng = async (drawing: Drawing): Promise<string> =>
  (await paint(drawing)).toDataURL('image/png');

/** Gives a data address, which reads and copies like a file. */
export const drawingAsJpeg = async (drawing: Drawing): Promise<string> =>
  (await paint(drawing)).toDataURL('image/jpeg', 0.9);

/** A browser can't take a picture of its page, so all is drawn once more. */
async function paint({ view, strokes, ink, background, photo, above = 0 }: Drawing) {
  const { width, height } = (view as unknown as HTMLElement).getBoundingClientRect();
  const canvas = document.createElement('canvas');
  const scale = window.devicePixelRatio;
  canvas.width = Math.round(width * scale);
  canvas.height = Math.round(height * scale);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser can’t draw.');
  context.scale(scale, scale);
  context.fillStyle = background;
  context.fillRect(0, 0, width, height);
  if (photo) {
    // Made small beside the page, which a large photo would otherwise hold up.
    const size = { resizeWidth: canvas.width, resizeQuality: 'high' } as const;
    const image = await createImageBitmap(await (await fetch(photo)).blob(), size);
    const fit = Math.min(width / image.width, height / image.height);
    const [wide, high] = [image.width * fit, image.height * fit];
    context.drawImage(image, (width - wide) / 2, (height - high) / 2, wide, high);
    image.close();
  }
  context.translate(0, -above);
  Object.assign(context, {
    strokeStyle: ink.color,
    lineWidth: ink.width,
    lineCap: 'round',
    lineJoin: 'round',
  });
  for (const stroke of strokes) context.stroke(new Path2D(stroke));
  return canvas;
}
