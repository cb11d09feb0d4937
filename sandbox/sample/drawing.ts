/*
 * Paints shapes into one buffer of three bytes a pixel and encodes it as a PNG. Box, disc and line
 * each hand `paint` a core, a reach around it and a way to measure the distance to it; `paint`
 * blends the colour in. Later shapes cover earlier ones, so the order of calls matters.
 */
import { crc32, deflateSync } from 'node:zlib';

type Point = readonly [x: number, y: number];

/** A picture of flat shapes with soft edges. Colours are written "#rrggbb". */
export interface Drawing {
  box(colour: string, x: number, y: number, width: number, height: number, rounding?: number): void;
  disc(colour: string, x: number, y: number, radius: number): void;
  /** One stroke with round ends through all the points. */
  line(colour: string, thickness: number, ...points: Point[]): void;
  toPng(): Uint8Array<ArrayBuffer>;
}

export function startDrawing(width: number, height: number, background: string): Drawing {
  // Buffer.alloc repeats the colour's three bytes over the whole buffer, so the picture starts as
  // plain background.
  const pixels = Buffer.alloc(width * height * 3, background.slice(1), 'hex');

  /** Colours whatever is nearer than `reach` to the core of a shape, which lies between the two corners. */
  function paint(
    colour: string,
    [a, b]: [Point, Point],
    reach: number,
    distance: (x: number, y: number) => number,
  ) {
    const ink = Buffer.from(colour.slice(1), 'hex');
    // Held inside the picture, so a shape that runs over the edge is cropped and doesn't wrap into
    // the next row.
    const first = (axis: 0 | 1) => Math.max(0, Math.floor(Math.min(a[axis], b[axis]) - reach));
    const last = (axis: 0 | 1, size: number) =>
      Math.min(size - 1, Math.ceil(Math.max(a[axis], b[axis]) + reach));
    for (let y = first(1); y <= last(1, height); y += 1) {
      for (let x = first(0); x <= last(0, width); x += 1) {
        // Measured from the pixel's centre. With a reach of 10, a distance of 9.5 gives 1, 10
        // gives 0.5 and 10.5 gives 0: that last pixel's width is the soft edge.
        const cover = Math.min(1, reach + 0.5 - distance(x + 0.5, y + 0.5));
        if (cover <= 0) continue;
        const at = (y * width + x) * 3;
        for (const [channel, value] of ink.entries()) {
          const below = pixels[at + channel] ?? 0;
          pixels[at + channel] = below + (value - below) * cover;
        }
      }
    }
  }

  const drawing: Drawing = {
    box(colour, x, y, boxWidth, boxHeight, rounding = 0.5) {
      // The core is the box drawn in by the rounding, which `paint` adds again as reach. With x
      // 10, width 20 and rounding 4 it runs from 14 to 26, and the edges land on 10 and 30.
      const from: Point = [x + rounding, y + rounding];
      const to: Point = [x + boxWidth - rounding, y + boxHeight - rounding];
      paint(colour, [from, to], rounding, (px, py) =>
        Math.hypot(Math.max(from[0] - px, 0, px - to[0]), Math.max(from[1] - py, 0, py - to[1])),
      );
    },
    disc(colour, x, y, radius) {
      paint(
        colour,
        [
          [x, y],
          [x, y],
        ],
        radius,
        (px, py) => Math.hypot(px - x, py - y),
      );
    },
    line(colour, thickness, ...points) {
      // slice(1) moves the places down by one, so points[place] is the point before `to`. A single
      // point draws nothing.
      points.slice(1).forEach((to, place) => {
        const from = points[place] ?? to;
        const [dx, dy] = [to[0] - from[0], to[1] - from[1]];
        // The squared length. Two equal points would make it 0 and the division NaN; with 1 they
        // give a round dot.
        const length = dx * dx + dy * dy || 1;
        paint(colour, [from, to], thickness / 2, (px, py) => {
          // How far along the stroke the nearest point lies; holding it between 0 and 1 makes the
          // ends round.
          const along = Math.min(1, Math.max(0, ((px - from[0]) * dx + (py - from[1]) * dy) / length));
          return Math.hypot(px - from[0] - along * dx, py - from[1] - along * dy);
        });
      });
    },
    toPng: () => encodePng(width, height, pixels),
  };
  return drawing;
}

const PNG_SIGNATURE = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a];
const RGB_8_BIT = [8, 2, 0, 0, 0];

function encodePng(width: number, height: number, pixels: Buffer): Uint8Array<ArrayBuffer> {
  const size = Buffer.alloc(8);
  size.writeUInt32BE(width);
  size.writeUInt32BE(height, 4);
  // Each row begins with its filter; 0 is none.
  const rows = Array.from({ length: height }, (_, y) => [
    Buffer.of(0),
    pixels.subarray(y * width * 3, (y + 1) * width * 3),
  ]).flat();
  return new Uint8Array(
    Buffer.concat([
      Buffer.from(PNG_SIGNATURE),
      chunk('IHDR', Buffer.concat([size, Buffer.from(RGB_8_BIT)])),
      chunk('IDAT', deflateSync(Buffer.concat(rows))),
      chunk('IEND', Buffer.alloc(0)),
    ]),
  );
}

/**
 * A chunk is length, name, data and checksum. The length counts the data alone, while the checksum
 * covers the name as well.
 */
function chunk(name: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length);
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
}
