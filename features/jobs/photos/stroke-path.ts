import type { Point } from '@/ui';

const place = ({ x, y }: Point) => `${Math.round(x)} ${Math.round(y)}`;

/** A finger's way as a vector path; a tap leaves none. */
export function strokePath([start, ...way]: readonly Point[]): string {
  if (!start || way.length === 0) return '';
  return [`M${place(start)}`, ...way.map((point) => `L${place(point)}`)].join(' ');
}
